namespace Trelm.Engine;

/// <summary>Connects the curves of a track with the component that they animate.</summary>
/// <param name="set">Sets the animated member of the component from the values of the curves.</param>
sealed class ClipBinding(Component target, Action<Component, float[]> set, Curve[] curves)
{
    // PERF: all bindings share one array, because they are applied one after another.
    static readonly float[] values = new float[4];

    /// <summary>False when the component was destroyed.</summary>
    public bool IsAlive => !target.IsDestroyed;

    /// <summary>Sets the member to the value that it has in the clip at a time.</summary>
    public void Apply(float time)
    {
        if (target.IsDestroyed) return;
        for (var i = 0; i < curves.Length; i++) values[i] = curves[i].Evaluate(time);
        set(target, values);
    }
}
