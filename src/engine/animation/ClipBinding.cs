namespace Trelm.Engine;

/// <summary>Connects the curves of a track with the component that they animate.</summary>
sealed class ClipBinding(Component target, Action<Component, float[]> set, Curve[] curves)
{
    static readonly float[] values = new float[4];

    public bool IsAlive => !target.IsDestroyed;

    public void Apply(float time)
    {
        if (target.IsDestroyed) return;
        for (var i = 0; i < curves.Length; i++) values[i] = curves[i].Evaluate(time);
        set(target, values);
    }
}
