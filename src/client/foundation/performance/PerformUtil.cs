namespace Trelm.Foundation;

/// <summary>Checks the data of effects and units before they are spawned.</summary>
public static class PerformUtil
{
    public static bool IsResIdValid(string? id) => !string.IsNullOrEmpty(id);
    public static bool IsResHaveLifeTime(float lifeTime) => lifeTime > ConstantDefine.kFloatEpsilon;
}
