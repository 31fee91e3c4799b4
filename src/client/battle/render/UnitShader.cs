namespace Trelm.Battle;

/// <summary>The names of the shader properties and keywords with which figures are drawn.</summary>
public static class UnitShader
{
    // Global values, which all shaders can read. A shader must not list them in its own "properties": it would then use the default values
    // from there instead.

    /// <summary>Tint of enemies. It depends on the landscape of the current map.</summary>
    public static readonly ShaderProperty GlobalInstancedEnemyColor = "_GlobalInstancedEnemyColor";

    /// <summary>Direction of the light (XYZ) and strength of the shadows (W).</summary>
    public static readonly ShaderProperty ProjShadowParam = "_ProjShadowParam";

    // Values of each figure in an instanced draw call.

    /// <summary>
    /// Column and row in the animation texture of the first pose (XY) and of the second pose (ZW), between which the figure is blended.
    /// </summary>
    public static readonly ShaderProperty InstanceParam0 = "_InstanceParam0";

    /// <summary>Position between the two poses, from 0 to 1 (X), and how grey the figure is (Y).</summary>
    public static readonly ShaderProperty InstanceParam1 = "_InstanceParam1";

    /// <summary>
    /// Rotation of the turret in radians (X), and how far an explosion has thrown it from its place, in the space of the model (YZW).
    /// </summary>
    public static readonly ShaderProperty InstanceParam2 = "_InstanceParam2";

    /// <summary>
    /// The band of light that rises over the figure: X shifts its movement in time, and Y is 0 for no band, 1 for that of a level-up and 2
    /// for that of a recovery. Z is 1 for an enemy, which is drawn with weaker colours.
    /// </summary>
    public static readonly ShaderProperty InstanceParam3 = "_InstanceParam3";
    public static readonly ShaderProperty InstanceColor = "_InstanceColor";

    // Values of a material.

    /// <summary>The animation texture with the poses of all bones.</summary>
    public static readonly ShaderProperty AnimationTex = "_AnimationTex";

    /// <summary>Position of the turret's bone before any clip moves it.</summary>
    public static readonly ShaderProperty MainBindPos = "_MainBindPos";

    /// <summary>Rotation of the turret's bone before any clip turns it.</summary>
    public static readonly ShaderProperty MainBindRot = "_MainBindRot";

    /// <summary>The normal map.</summary>
    public static readonly ShaderProperty Normal = "_Normal";

    /// <summary>Shader keyword that leaves out normal maps.</summary>
    public const string LodLow = "LOD_LOW";

    /// <summary>Shader keyword for models with a turret that turns.</summary>
    public const string DoRotateBones = "_DoRotateBones";
}
