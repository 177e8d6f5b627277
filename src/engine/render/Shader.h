// A way to draw surfaces, read from shaders/ in the content. Materials name it and give it values.
//
//     <shader name="Custom/simpleADD" blend="add" queue="3000">
//       <texture name="_MainTex"/>
//       <color name="_Color" value="1 1 1 1"/>
//       <code>void main() { pixel = texture(_MainTex, uv) * tint * _Color; }</code>
//     </shader>
//
// The code is the fragment stage in GLSL ES 3.0; the one above is what a shader without code gets. It sees its own
// values under their names (a space reads as "_"), and uv, tint (the corners' colours), normal, place (in the world),
// and what the file's <common> elements hold. like="..." starts with everything of a shader that stands above.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

class Fields;

enum class Blend { None, Alpha, Add, Multiplied };  // the last for colours that are multiplied with their alpha
enum class Cull { None, Back, Front };

struct Shader {
    struct Value {
        std::string name;
        Vec4 standard;
        bool isNumber;  // the first of the four alone
    };

    std::string name;
    Blend blend = Blend::Alpha;
    Cull cull = Cull::None;
    bool testsDepth = true, writesDepth = false, writesColor = true;
    bool usesNormals = false;  // for light; its meshes keep buffers of their own on the device
    bool isHollow = false;     // transparent, yet its own far side does not show through
    bool hasOutline = false;   // a second, slightly larger copy is drawn behind; isOutline is true there
    int queue = 3000;
    std::vector<Value> values;
    std::vector<std::string> textures;
    std::string code;
    mutable std::shared_ptr<class Program> program, outline;  // on the device, once something was drawn with it

    void fields(Fields& f);

    static std::shared_ptr<const Shader> named(std::string_view name);  // none if there is no such shader
    static std::vector<std::shared_ptr<const Shader>> all();
    static std::shared_ptr<const Shader> standIn();  // for those that are missing
    static void forgetAll();                         // what materials hold stays with them
};
