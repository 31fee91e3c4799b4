namespace Trelm.Engine;

/// <summary>
/// The phases of a frame, in the order in which they run. Each phase belongs to one part of the engine or the game, so this list shows the
/// whole order of a frame.
/// </summary>
public enum FramePhase
{
    /// <summary>Runs what other threads have posted to the main thread.</summary>
    Posted,

    /// <summary>Calls the handlers of operations that are done.</summary>
    Completions,

    /// <summary>Takes over the touches, keys and texts since the last frame.</summary>
    Input,

    /// <summary>Ends a pinch that the mouse wheel has simulated.</summary>
    Pinch,

    /// <summary>Sends touches and keys to the widgets of the UI.</summary>
    WidgetEvents,

    /// <summary>Lets an open dialog of the platform take the back key.</summary>
    SystemDialogs,

    /// <summary>Calls OnFrame of all components.</summary>
    Update,

    /// <summary>Calls OnFixedStep of all components, as often as fixed steps fit into the frame.</summary>
    FixedStep,

    /// <summary>Continues the routines that no longer wait.</summary>
    Routines,

    /// <summary>Runs the delayed calls of components whose time has come.</summary>
    DelayedCalls,

    /// <summary>Finds the triggers that overlap.</summary>
    Triggers,

    /// <summary>Moves everything that an Animation component plays.</summary>
    Animation,

    /// <summary>Moves everything that an Animator component plays.</summary>
    Animators,

    /// <summary>Calls OnLateFrame of all components.</summary>
    LateUpdate,

    /// <summary>Updates the panels of the UI.</summary>
    Panels,

    /// <summary>Updates all playing sounds.</summary>
    Sound,

    /// <summary>Draws the picture.</summary>
    Render,

    /// <summary>Draws the tools of developers over the picture.</summary>
    Gui,

    /// <summary>Continues the routines that wait for the finished picture.</summary>
    EndOfFrame,

    /// <summary>Completes assets that were read in the background.</summary>
    Loading,

    /// <summary>Removes the objects that were destroyed in this frame.</summary>
    Destroy,

    /// <summary>Changes the scene if this was requested.</summary>
    SceneChange,
}
