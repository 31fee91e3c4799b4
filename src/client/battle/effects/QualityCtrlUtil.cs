using Trelm.Foundation;

namespace Trelm.Battle;

/// <summary>Chooses between the plain and the fine form of an effect.</summary>
public static class QualityCtrlUtil
{
    /// <summary>The resource id of the form that the quality level allows; empty for none.</summary>
    public static string GetFxResId(string? resId) =>
        string.IsNullOrEmpty(resId) ? "" : QualityCtrlMgr.Instance.GetFeatureLevel(FeatureType.Particles) == FeatureLevel.Low ? resId : resId + "_hd";
}
