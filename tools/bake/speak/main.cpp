// speak VOICE SPEED PITCH RANGE LINE...: reads lines aloud into its output, each as a count and so many 16 bit samples.
//
// A program of its own, since the speech library remembers what it said before: its voice would change with the order
// in which the baker's jobs happen to run.
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <espeak-ng/speak_lib.h>
#include <vector>

namespace {

std::vector<int16_t> spoken;

int listen(short* samples, int count, espeak_EVENT*) {
    if (samples) spoken.insert(spoken.end(), samples, samples + count);
    return 0;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount < 6) return std::fputs("usage: speak VOICE SPEED PITCH RANGE LINE...\n", stderr), 2;
    if (espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, 0) <= 0) return 1;
    espeak_SetSynthCallback(listen);
    if (espeak_SetVoiceByName(arguments[1]) != EE_OK) return 3;
    espeak_SetParameter(espeakRATE, std::atoi(arguments[2]), 0);
    espeak_SetParameter(espeakPITCH, std::atoi(arguments[3]), 0);
    espeak_SetParameter(espeakRANGE, std::atoi(arguments[4]), 0);
    for (int index = 5; index < argumentCount; ++index) {
        spoken.clear();
        const char* line = arguments[index];
        espeak_Synth(line, std::strlen(line) + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8 | espeakPHONEMES, nullptr,
                     nullptr);
        const auto count = static_cast<uint32_t>(spoken.size());
        std::fwrite(&count, sizeof count, 1, stdout);
        std::fwrite(spoken.data(), sizeof(int16_t), spoken.size(), stdout);
    }
    return std::fflush(stdout) == 0 ? 0 : 1;
}
