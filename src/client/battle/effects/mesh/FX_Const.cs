namespace Trelm.Battle;

/// <summary>Values that all parts of effects share: their default curve, and the shader properties that they can animate.</summary>
public static class FX_Const
{
    static readonly List<int> ids = [];

    /// <summary>The keys of a curve that rises from 0 to 1, and is flat at both ends.</summary>
    public static readonly CurveKey[] defaultKeyFrames = [new(0f, 0f), new(1f, 1f)];

    // Templates refer to a property by its index in this list, so new properties must be added at the end.
    public static readonly int
        PropID_MainTexST = Next("_MainTex_ST"), PropID_TintColor = Next("_TintColor"), PropID_Color = Next("_Color"),
        PropID_PowerColor = Next("_PowerColor"), PropID_Transparency = Next("_Transparency"), PropID_Intensity = Next("_Intensity"),
        PropID_EmissionGain = Next("_EmissionGain"), PropID_Params = Next("_Params"), PropID_Area = Next("_Area"),
        PropID_FanZhuan_Mask = Next("_FanZhuan_Mask"), PropID_XR_Sceen = Next("_XR_Sceen"), PropID_XR_color = Next("_XR_color"),
        PropID_XiaoRong = Next("_XiaoRong"), PropID_XiaoRong_Bian = Next("_XiaoRong_Bian"), PropID_ZiFaGuang = Next("_ZiFaGuang"),
        PropID_HeatForce = Next("_HeatForce"), PropID_HeatIntensity = Next("_HeatIntensity"), PropID_HeatTime = Next("_HeatTime"),
        PropID_dissolve_on = Next("_dissolve_on"), PropID_RotaSpeed = Next("_RotaSpeed"), PropID_Distortion = Next("_Distortion"),
        PropID_EdgeParams = Next("_EdgeParams"), PropID_EdgeTintColor = Next("_EdgeTintColor"), PropID_C_BYcolor = Next("_C_BYcolor"),
        PropID_N_BY_KD = Next("_N_BY_KD"), PropID_N_BY_QD = Next("_N_BY_QD"), PropID_N_mask = Next("_N_mask"),
        PropID_DiffuseColor = Next("_DiffuseColor"), PropID_DiffuseQD = Next("_DiffuseQD"), PropID_FnlColor = Next("_FnlColor"),
        PropID_FnlExp = Next("_FnlExp"), PropID_FnlQD = Next("_FnlQD"), PropID_MaskExp = Next("_MaskExp"), PropID_MaskGB = Next("_MaskGB"),
        PropID_MaskGBColor = Next("_MaskGBColor"), PropID_MaskGBExp = Next("_MaskGBExp"), PropID_RimColor = Next("_RimColor"),
        PropID_RimWidth = Next("_RimWidth"), PropID_AllPower = Next("_AllPower"), PropID_AlphaPower = Next("_AlphaPower"),
        PropID_InnerColor = Next("_InnerColor"), PropID_InnerColorPower = Next("_InnerColorPower"), PropID_RimPower = Next("_RimPower"),
        PropID_U = Next("_U"), PropID_V = Next("_V"), PropID_SwingPower = Next("_SwingPower"), PropID_Swing_Power = Next("_Swing_Power"),
        PropID_WaterCoeff = Next("_WaterCoeff"), PropID_InvFade = Next("_InvFade"), PropID_ParallaxScale = Next("_ParallaxScale"),
        PropID_ClipToLocal = Next("_ClipToLocal");

    /// <summary>The id of each shader property by the index that templates store.</summary>
    public static readonly int[] SerializedIDToPropID = [.. ids];

    /// <summary>Adds a shader property to the list and returns its id.</summary>
    static int Next(string name)
    {
        var id = ShaderProperty.Id(name);
        ids.Add(id);
        return id;
    }
}
