namespace Trelm.Foundation;

/// <summary>Checks for the data of effects and units, which callers make before they create the objects.</summary>
public static class PerformUtil
{
    public static bool IsResIdValid(string? id) => !string.IsNullOrEmpty(id);

    /// <summary>Returns true when an effect has a limited life time.</summary>
    public static bool IsResHaveLifeTime(float lifeTime) => lifeTime > ConstantDefine.kFloatEpsilon;
}
