namespace Trelm.Map;

/// <summary>The names that the map's code and its shaders agree on.</summary>
public static class MapShader
{
    // Known to all shaders; never among a shader's own "properties", whose defaults would win.

    /// <summary>Heights of the ocean and of the wet shore.</summary>
    public static readonly ShaderProperty OceanHeight = "_OceanHeight", WetHeight = "_WetHeight", WetColor = "_WetColor";

    /// <summary>Grows with the camera's height, from 1 on.</summary>
    public static readonly ShaderProperty CameraBasedScale = "_CameraBasedScale";

    /// <summary>The ground in view with its heights: its least corner, and 1 / its size.</summary>
    public static readonly ShaderProperty BoundsMin = "_BoundsMin", BoundsSizeInv = "_BoundsSizeInv";

    /// <summary>The world's bend.</summary>
    public static readonly ShaderProperty CurvedParam = "_CurvedParam";

    /// <summary>Nodes of the current map: the place of its first one, and between nodes and ground.</summary>
    public static readonly ShaderProperty HexOrigin = "_HexOrigin", HexToWorld = "_HexToWorld", HexFromWorld = "_HexFromWorld";

    /// <summary>The current map's least x and z, and 1 / its size.</summary>
    public static readonly ShaderProperty WorldBounds = "_WorldBounds";

    /// <summary>The heights in view, from 0 to 1 of their range.</summary>
    public static readonly ShaderProperty HeightTex = "_HeightTex";

    /// <summary>What is uncovered; and the window of it that an effect uses.</summary>
    public static readonly ShaderProperty
        FowMaskTex = "_FowMaskTex", FogBlockFxTex = "_FogBlockFxTex", FogBlockFxBounds = "_FogBlockFxBounds";

    // Of single materials and draws.

    /// <summary>The part of the world that a texture or a target covers: least x and z, 1 / its size.</summary>
    public static readonly ShaderProperty
        ViewBounds = "_ViewBounds", AreaBorderBounds = "_AreaBorderBounds", GradientTexBounds = "_GradientTexBounds", Bounds = "_Bounds",
        Range = "_Range", GridRange = "_GridRange";

    /// <summary>Values for each instance of a draw.</summary>
    public static readonly ShaderProperty TransParams = "_TransParams", Colors = "_Colors", Trans = "_Trans", Properties = "_Properties";

    /// <summary>Common to many.</summary>
    public static readonly ShaderProperty
        MainTex = "_MainTex", AlphaTex = "_AlphaTex", SrcTex = "_SrcTex", Alpha = "_Alpha", Color = "_Color";

    /// <summary>Ground and thumbnail.</summary>
    public static readonly ShaderProperty
        WorldOffset = "_WorldOffset", CameraPositionY = "_CameraPositionY", BorderTex = "_BorderTex", BorderAlphaTex = "_BorderAlphaTex",
        LevelCount = "_LevelCount", LevelColor = "_LevelColor", MiscParam = "_MiscParam", Height = "_Height", Size = "_Size";

    /// <summary>Borders: the ribbon.</summary>
    public static readonly ShaderProperty
        RampTex = "_RampTex", RamTex = "_RamTex", TextureBorder = "_TextureBorder", BorderWidth = "_BorderWidth", LineWidth = "_LineWidth",
        LineWidthScale = "_LineWidthScale", RenderTexelScale = "_RenderTexelScale", RenderTexel = "_RenderTexel",
        TargetOuterColor = "_TargetOuterColor", TargetInnerColor = "_TargetInnerColor", DilatingSize = "_DilatingSize",
        FadeOut = "_FadeOut";

    /// <summary>Borders: a village that joins or leaves.</summary>
    public static readonly ShaderProperty
        Threshold = "_Threshold", GradientTex = "_GradientTex", MergedOuterColor = "_MergedOuterColor",
        MergedInnerColor = "_MergedInnerColor", HighLightMultiplier = "_HighLightMultiplier", HighLightFade = "_HighLightFade",
        MergedBorderFade = "_MergedBorderFade";

    /// <summary>Fog.</summary>
    public static readonly ShaderProperty
        FowSize = "_FowSize", CloudHeight = "_CloudHeight", NoiseTex = "_NoiseTex", NoiseTexScaleOffset = "_NoiseTex_ST",
        GridTex = "_GridTex", CloudSpeed = "_CloudSpeed", NoiseWeight = "_NoiseWeight", HighlightColor = "_HighlightColor";

    /// <summary>Roads and lines.</summary>
    public static readonly ShaderProperty
        LineWidthWeight = "_LineWidthWeight", FlowSpeed = "_FlowSpeed", ScanLocalTime = "_ScanLocalTime",
        HighlightAlphaSpeed = "_HighlightAlphaSpeed", HighlightFactor = "_HighlightFactor", HighlightLocalTime = "_HighlightLocalTime",
        UVSlices = "_UVSlices";

    /// <summary>Things that stand on the map, and the campaign's.</summary>
    public static readonly ShaderProperty
        TintColor = "_TintColor", StatusParam = "_StatusParam", AlphaScale = "_AlphaScale", IsBlink = "_IsBlink", StartPosX = "_StartPosX",
        StartPosZ = "_StartPosZ", MapScale = "_MapScale", Scale = "_Scale", Color1 = "_Color1", Color2 = "_Color2",
        VertexColPow = "_VertexColPow", TintCol = "_TintCol";
}
