namespace Trelm.Engine;

/// <summary>A number that is drawn anew each time, between two limits.</summary>
public readonly record struct Spread(float Min, float Max)
{
    public Spread(float value) : this(value, value) { }

    public float Next() => Min == Max ? Min : RandomSource.Range(Min, Max);

    public static implicit operator Spread(float value) => new(value);
}
