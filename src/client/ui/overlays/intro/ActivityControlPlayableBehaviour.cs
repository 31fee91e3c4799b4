namespace Trelm.UI;

/// <summary>
/// Activates or deactivates an object. The name of the clip's own object says what to do:
/// "Cloud+false" deactivates the active object "Cloud".
/// </summary>
public sealed class ActivityControlPlayableBehaviour : IntroBehaviour
{
    public override void OnBehaviourPlay()
    {
        if (!Obj.IsAlive() || Obj.Name.Split('+') is not [var target, var state, ..]) return;
        Log.Info("asdw " + target);
        Scenes.FindObject(target)?.SetActive(state.Equals("true", StringComparison.OrdinalIgnoreCase));
    }
}
