namespace Trelm.Battle;

/// <summary>The names that the figures' code and their shaders agree on.</summary>
public static class UnitShader
{
    // Known to all shaders; never among a shader's own "properties", whose defaults would win.

    /// <summary>Tint of enemies on the map that is shown.</summary>
    public static readonly ShaderProperty GlobalInstancedEnemyColor = "_GlobalInstancedEnemyColor";

    /// <summary>The light's direction, and in w how strong shadows are.</summary>
    public static readonly ShaderProperty ProjShadowParam = "_ProjShadowParam";

    // Of each figure in an instanced draw.

    /// <summary>Column and row of the two poses between which a figure is.</summary>
    public static readonly ShaderProperty InstanceParam0 = "_InstanceParam0";

    /// <summary>How far it is from the first pose to the second, and how grey.</summary>
    public static readonly ShaderProperty InstanceParam1 = "_InstanceParam1";

    /// <summary>The turret's angle in radians, and how far it was thrown in the model's frame.</summary>
    public static readonly ShaderProperty InstanceParam2 = "_InstanceParam2";

    /// <summary>The light that runs over it (two values), and 1 for an enemy, who is less colourful.</summary>
    public static readonly ShaderProperty InstanceParam3 = "_InstanceParam3";
    public static readonly ShaderProperty InstanceColor = "_InstanceColor";

    // Of a material.

    /// <summary>Poses of all bones, and the turret's place and turn at rest.</summary>
    public static readonly ShaderProperty AnimationTex = "_AnimationTex", MainBindPos = "_MainBindPos", MainBindRot = "_MainBindRot";
    public static readonly ShaderProperty Normal = "_Normal";

    /// <summary>Keywords: without relief, and with limbs that move.</summary>
    public const string LodLow = "LOD_LOW", DoRotateBones = "_DoRotateBones";
}
