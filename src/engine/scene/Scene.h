// The scene: owner of all objects. Scenes are templates, loaded by number from "scenes/<number>".
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/SceneObject.h"

class Scene {
public:
    static SceneObject& root();  // above all others; always active

    // Takes effect at the end of the frame: everything goes but the kept objects.
    static void load(int number);
    static int active();                    // number of the loaded scene; -1 before the first
    static void keep(SceneObject& object);  // moves it to the top, where it survives every load
    static void onLoaded(std::function<void(int number)> listener);  // hears of every load, after it

    template <class Kind>
    static Kind* find(Search search = Search::AwakeOnly) {
        return root().getBelow<Kind>(search);
    }
    template <class Kind>
    static std::vector<Kind*> findAll(Search search = Search::AwakeOnly) {
        return root().getAllBelow<Kind>(search);
    }

    // phases of the frame
    static void step();
    static void removeDead();
    static void loadPending();

    static void reset();  // destroys everything and forgets all listeners

private:
    friend class Component;
    friend class SceneObject;

    static void bury(SceneObject& dead);
    static void bury(Component& dead);
    static void clear(bool keptToo);
};
