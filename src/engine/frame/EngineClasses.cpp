/*
 * Registers the engine's own component classes with Classes, each under its C++ name written as a
 * string.
 */
#include "engine/frame/EngineClasses.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/models/PicturePlane.h"
#include "engine/models/ShapeModel.h"
#include "engine/particles/ParticleEmitter.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Classes.h"

// The Engine constructor calls this before it resets the scene. The compiler does not compare the
// strings with the types, so whoever renames a class must decide about its string as well.
void registerEngineClasses() {
    Classes::add<Animator>("Animator");
    Classes::add<AudioListener>("AudioListener");
    Classes::add<AudioSource>("AudioSource");
    Classes::add<BoxCollider>("BoxCollider");
    Classes::add<Camera>("Camera");
    Classes::add<Light>("Light");
    Classes::add<MeshRenderer>("MeshRenderer");
    Classes::add<ParticleEmitter>("ParticleEmitter");
    Classes::add<PicturePlane>("PicturePlane");
    Classes::add<RigidBody>("RigidBody");
    Classes::add<ShapeModel>("ShapeModel");
}
