namespace Trelm.Map;

/// <summary>Names of the shader properties through which the code of the map passes values to its shaders.</summary>
public static class MapShader
{
    // Global properties, which all shaders can read. A shader must not list them in its own "properties": the default there would replace
    // the global value.

    /// <summary>Current height of the ocean.</summary>
    public static readonly ShaderProperty OceanHeight = "_OceanHeight";

    /// <summary>Height up to which the shore is wet, and colour of the wet shore.</summary>
    public static readonly ShaderProperty WetHeight = "_WetHeight", WetColor = "_WetColor";

    /// <summary>Scale that is 1 when the camera is on the ground and grows with its height.</summary>
    public static readonly ShaderProperty CameraBasedScale = "_CameraBasedScale";

    /// <summary>Box around the ground in view: its minimum corner, and 1 divided by its size.</summary>
    public static readonly ShaderProperty BoundsMin = "_BoundsMin", BoundsSizeInv = "_BoundsSizeInv";

    /// <summary>Curvature of the world, by which the ground drops away from the middle of the view.</summary>
    public static readonly ShaderProperty CurvedParam = "_CurvedParam";

    /// <summary>Position of the centre of the current map's node (0, 0).</summary>
    public static readonly ShaderProperty HexOrigin = "_HexOrigin";

    /// <summary>Matrices that convert nodes to positions on the ground, relative to <see cref="HexOrigin"/>, and back.</summary>
    public static readonly ShaderProperty HexToWorld = "_HexToWorld", HexFromWorld = "_HexFromWorld";

    /// <summary>Part of the world that the current map covers: minimum x and z, then 1 divided by its size.</summary>
    public static readonly ShaderProperty WorldBounds = "_WorldBounds";

    /// <summary>
    /// Height map of the ground in view. The values 0 and 1 stand for the bottom and the top of the box around this ground.
    /// </summary>
    public static readonly ShaderProperty HeightTex = "_HeightTex";

    /// <summary>
    /// Mask that shows where the fog of war is lifted. The effect that lifts the fog uses a copy of a small part of the mask.
    /// </summary>
    public static readonly ShaderProperty
        FowMaskTex = "_FowMaskTex", FogBlockFxTex = "_FogBlockFxTex", FogBlockFxBounds = "_FogBlockFxBounds";

    // Properties of single materials and draws.

    /// <summary>Part of the world that a texture or a render target covers: minimum x and z, then 1 divided by its size.</summary>
    public static readonly ShaderProperty
        ViewBounds = "_ViewBounds", AreaBorderBounds = "_AreaBorderBounds", GradientTexBounds = "_GradientTexBounds", Bounds = "_Bounds",
        Range = "_Range";

    /// <summary>
    /// Arrays with one value for each instance of an instanced draw. <c>TransParams</c> and <c>Trans</c> begin with the column and row of a
    /// node, and have the same task in different shaders. <c>Colors</c> holds colours, and <c>Properties</c> selects the picture of a
    /// coastal node.
    /// </summary>
    public static readonly ShaderProperty TransParams = "_TransParams", Colors = "_Colors", Trans = "_Trans", Properties = "_Properties";

    /// <summary>Properties that many shaders have in common.</summary>
    public static readonly ShaderProperty
        MainTex = "_MainTex", AlphaTex = "_AlphaTex", SrcTex = "_SrcTex", Alpha = "_Alpha", Color = "_Color";

    /// <summary>
    /// Properties of the ground, and of the thumbnail: the picture of the whole map that is shown when the camera is high.
    /// </summary>
    public static readonly ShaderProperty
        WorldOffset = "_WorldOffset", CameraPositionY = "_CameraPositionY", BorderTex = "_BorderTex", BorderAlphaTex = "_BorderAlphaTex",
        LevelCount = "_LevelCount", LevelColor = "_LevelColor", MiscParam = "_MiscParam", Height = "_Height", Size = "_Size";

    // The border of a territory is a ribbon: a thin line along the edge of the territory, and a wide, faint band on its inner side.

    /// <summary>
    /// Texture of the ribbon that marks the border of a territory. The border material calls this texture RampTex. The materials for the
    /// opacity and the animations of a border call it RamTex.
    /// </summary>
    public static readonly ShaderProperty RampTex = "_RampTex", RamTex = "_RamTex";

    /// <summary>Width of the faint band on the inner side of a territory's border.</summary>
    public static readonly ShaderProperty BorderWidth = "_BorderWidth";

    /// <summary>Width of the thin line along the border of a territory.</summary>
    public static readonly ShaderProperty LineWidth = "_LineWidth";

    /// <summary>Other properties of the ribbon that marks the border of a territory.</summary>
    public static readonly ShaderProperty
        TextureBorder = "_TextureBorder", LineWidthScale = "_LineWidthScale", RenderTexelScale = "_RenderTexelScale",
        RenderTexel = "_RenderTexel", TargetOuterColor = "_TargetOuterColor", TargetInnerColor = "_TargetInnerColor",
        DilatingSize = "_DilatingSize", FadeOut = "_FadeOut";

    /// <summary>Properties of the animation that plays when a village joins or leaves a territory.</summary>
    public static readonly ShaderProperty
        Threshold = "_Threshold", GradientTex = "_GradientTex", MergedOuterColor = "_MergedOuterColor",
        MergedInnerColor = "_MergedInnerColor", HighLightMultiplier = "_HighLightMultiplier", HighLightFade = "_HighLightFade",
        MergedBorderFade = "_MergedBorderFade";

    /// <summary>Properties of the fog of war.</summary>
    public static readonly ShaderProperty
        FowSize = "_FowSize", CloudHeight = "_CloudHeight", NoiseTex = "_NoiseTex", NoiseTexScaleOffset = "_NoiseTex_ST",
        GridTex = "_GridTex", GridRange = "_GridRange", CloudSpeed = "_CloudSpeed", NoiseWeight = "_NoiseWeight",
        HighlightColor = "_HighlightColor";

    /// <summary>Properties of roads and other lines.</summary>
    public static readonly ShaderProperty
        LineWidthWeight = "_LineWidthWeight", FlowSpeed = "_FlowSpeed", ScanLocalTime = "_ScanLocalTime",
        HighlightAlphaSpeed = "_HighlightAlphaSpeed", HighlightFactor = "_HighlightFactor", HighlightLocalTime = "_HighlightLocalTime",
        UVSlices = "_UVSlices";

    /// <summary>Properties of objects that stand on the map, and of the campaign map.</summary>
    public static readonly ShaderProperty
        TintColor = "_TintColor", StatusParam = "_StatusParam", AlphaScale = "_AlphaScale", IsBlink = "_IsBlink", StartPosX = "_StartPosX",
        StartPosZ = "_StartPosZ", MapScale = "_MapScale", Scale = "_Scale", Color1 = "_Color1", Color2 = "_Color2",
        VertexColPow = "_VertexColPow", TintCol = "_TintCol";
}
