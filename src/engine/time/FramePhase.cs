namespace Trelm.Engine;

/// <summary>The steps of one frame, in their order. Each belongs to one part of the engine or the game, so that this list is all there is to know.</summary>
public enum FramePhase
{
    Posted, Completions, Input, Pinch, WidgetEvents, SystemDialogs, Update, FixedStep, Routines, DelayedCalls, Triggers, Animation, Animators, LateUpdate, Panels, Sound, Render, Gui,
    EndOfFrame, Loading, Destroy, SceneChange,
}
