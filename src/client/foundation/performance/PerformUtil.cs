namespace Trelm.Foundation;

/// <summary>Checks the configuration of an effect or unit. Call these methods before creating its object.</summary>
public static class PerformUtil
{
    public static bool IsResIdValid(string? id) => !string.IsNullOrEmpty(id);

    /// <summary>Returns true when an effect has a limited life time.</summary>
    public static bool IsResHaveLifeTime(float lifeTime) => lifeTime > ConstantDefine.kFloatEpsilon;
}
