namespace Trelm.Foundation;

/// <summary>Checks that effects and units make before they spawn.</summary>
public static class PerformUtil
{
    public static bool IsResIdValid(string? id) => !string.IsNullOrEmpty(id);
    public static bool IsResHaveLifeTime(float lifeTime) => lifeTime > ConstantDefine.kFloatEpsilon;
}
