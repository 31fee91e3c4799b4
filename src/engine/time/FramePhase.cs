namespace Trelm.Engine;

/// <summary>
/// The phases of a frame, in the order in which they run. Each phase belongs to one part of the engine or the game, so this list shows the
/// whole order of a frame.
/// </summary>
public enum FramePhase
{
    Posted, Completions, Input, Pinch, WidgetEvents, SystemDialogs, Update, FixedStep, Routines, DelayedCalls, Triggers, Animation, Animators, LateUpdate, Panels, Sound, Render, Gui,
    EndOfFrame, Loading, Destroy, SceneChange,
}
