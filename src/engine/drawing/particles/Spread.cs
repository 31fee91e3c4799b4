namespace Trelm.Engine;

/// <summary>A range of numbers from which a random one is taken each time.</summary>
public readonly record struct Spread(float Min, float Max)
{
    public Spread(float value) : this(value, value) { }

    /// <summary>Returns a random number from the range.</summary>
    public float Next() => Min == Max ? Min : RandomSource.Range(Min, Max);

    public static implicit operator Spread(float value) => new(value);
}
