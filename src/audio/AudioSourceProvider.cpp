/*
 * Readies a pooled source for its next sound: first it is cut loose from whoever used it before,
 * then it takes over the properties of the new sound, except those that the Keep flags hold back.
 */
#include "audio/AudioSourceProvider.h"

#include "engine/scene/SceneObject.h"

void OwnedAudioSource::RemoveAllOwnership() {
    expireReferences();
    if (AudioSource* source = engineSource.get()) {
        // The plain pointer outlasts the renewal, and the reference is then set from it again.
        source->renew();  // or a fade of the old sound would go on with the new one
        engineSource = source;
    }
}

void OwnedAudioSource::SetupParametersForPlay(const SoundProperties& properties) {
    if (!engineSource) return;
    const Random::ForLooks forLooks;
    engineSource->group = properties.mixerGroup;
    engineSource->priority = properties.priority;
    engineSource->dopplerLevel = properties.dopplerLevel;
    engineSource->spread = properties.spread;
    engineSource->pan = properties.stereoPan;
    engineSource->spatialBlend = properties.spatialBlend;
    if (!KeepAudioSourcePitchProperty) engineSource->pitch = properties.pitch.GetRandomValue();
    if (!KeepAudioSourceVolumeProperty) engineSource->volume = properties.volume.GetRandomValue();
    // Has to stay below everything but the rolloff and its distances, since whatever follows is
    // skipped when those are kept.
    if (KeepAudioSourceRolloffProperties) return;
    engineSource->rolloff = properties.volumeRolloff;
    engineSource->minDistance = properties.minDistance;
    engineSource->maxDistance = properties.maxDistance;
}

void OwnedAudioSource::UpdatePosition(Vec3 position) {
    if (engineSource) engineSource->object().setPosition(position);
}
