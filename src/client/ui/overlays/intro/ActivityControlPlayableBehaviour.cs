namespace Trelm.UI;

/// <summary>Reads what to do from the name of its object: "Cloud+false" switches the active object "Cloud" off.</summary>
public sealed class ActivityControlPlayableBehaviour : IntroBehaviour
{
    public override void OnBehaviourPlay()
    {
        if (!Obj.IsAlive() || Obj.Name.Split('+') is not [var target, var state, ..]) return;
        Log.Info("asdw " + target);
        Scenes.FindObject(target)?.SetActive(state.Equals("true", StringComparison.OrdinalIgnoreCase));
    }
}
