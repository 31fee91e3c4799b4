using System.Reflection;
using Trelm.Battle;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>What scripts get from the client can be read and filled by them.</summary>
public sealed class ScriptValueTests : ScriptedTest
{
    const BindingFlags Declared = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>Scripts only keep these and hand them on: they know no member of theirs.</summary>
    static readonly string[] handles =
    [
        "Animation", "Collider", "Component", "EngineObject", "Font", "GameObject", "Material", "Mesh", "MeshRenderer", "ParticleSystem", "RenderTexture",
        "Renderer", "Shader", "SoundSource", "TextMesh", "Texture", "Texture2D", "Transform",
        "AnimationSystem", "ArtilleryAttackRange", "ArtilleryEntrenchment", "BakeFrustumHmap", "BuildingNumbers", "BuildingSign", "BulletSystem",
        "CombatTroopFSM", "CombatUnitBoxInstanced", "DamageMgr", "EmbattleManager", "GameConnection", "HardInjuredSmoke", "InfantryBunker",
        "InstancedForceManager", "InstancedThread", "LuaMgr", "MsgDispatcher", "ObjCache", "PictureAtlas", "QTElement", "SectorManagerInstance",
        "SelectedHalo", "SensitiveHashWordNode", "TickGroup", "TroopNumbers", "TroopSign", "TroopSounds", "UnitSelectedHalo", "UnitWeapon",
        "VehicleSmokeParticle", "ZoomScaleObj",
    ];

    [Theory]
    [InlineData("local c = LuaAssistantCommonUtil.CreateAnimationCurve() c:AddKey(0, 1) c:AddKey(2, 5) c:RemoveKey(0) return c:GetCount() .. c:GetDuration() .. c:GetValue(9)", "125")]
    [InlineData("local places = house.cachedHideObjPoses places[1].y = 4 house.cachedHideObjPoses = places return house:GetBuildingHidePos().y", "4")]
    [InlineData("DataCacheUtil.CreateBuildingData(7, 'fires', 'burns', 'falls', 2) return DataCacheUtil.TryGetBuildingData(7).damage_eff", "burns")]
    [InlineData("sign.infos[1].depth = 3 return sign.infos[1].depth", "3")]
    [InlineData("effect.isAdaptClipShader = true return effect.IsAdaptClipShader", "true")]
    [InlineData("return AnimationScheduleManager.IsEmpty()", "true")]
    public void Scripts_read_and_fill_them(string script, string result)
    {
        var place = new GameObject("place");
        var globals = admin.luaMgr.luaState!.Globals;
        globals.Set("house", place.Add<ProduceBuildingAnimCtrl>(house => house.hideObjs = [place]));
        globals.Set("sign", place.Add<HeadBarDepth>(sign => sign.infos = [new()]));
        globals.Set("effect", place.Add<UIFx>());
        Assert.Equal(result, Run<string>($"return tostring((function() {script} end)())"));
    }

    [Fact]
    public void Scripts_fill_the_blocks_that_they_hand_to_renderers()
    {
        Run("ProduceBuildingAnimCtrl.cachedMatProperty:SetFloat('_Burns', 4)");
        Assert.Equal(4f, ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat("_Burns"));
    }

    /// <summary>Whoever meets a type here that is not listed gives it members for the scripts, or means it as a handle.</summary>
    [Fact]
    public void What_has_no_member_for_them_is_meant_as_a_handle()
    {
        var given = from type in typeof(EntityAdmin).Assembly.GetTypes()
            let isExposed = type.IsDefined(typeof(ExposedAttribute), false)
            from member in type.GetMembers(isExposed ? Declared : Declared | BindingFlags.NonPublic)
            where isExposed ? !member.IsDefined(typeof(NotExposedAttribute)) : member.IsDefined(typeof(ExposedAttribute))
            from value in Given(member).SelectMany(Inside)
            where IsHandle(value)
            select value.Name;
        Assert.Equal(handles.Order(StringComparer.Ordinal), given.Distinct().Order(StringComparer.Ordinal));
    }

    static IEnumerable<Type> Given(MemberInfo member) => member switch
    {
        MethodInfo { IsSpecialName: false } method => [method.ReturnType, .. method.GetParameters().Select(parameter => parameter.ParameterType).Where(type => type.IsByRef)],
        FieldInfo field => [field.FieldType],
        PropertyInfo property => [property.PropertyType],
        _ => [],
    };

    /// <summary>Of a collection, what is in it.</summary>
    static IEnumerable<Type> Inside(Type type) =>
        type.HasElementType ? Inside(type.GetElementType()!) : type.IsGenericType ? type.GetGenericArguments().SelectMany(Inside) : [type];

    bool IsHandle(Type type)
    {
        if (type.IsValueType || type.IsGenericParameter || type.Namespace?.StartsWith("Trelm", StringComparison.Ordinal) != true) return false;
        if (type.IsSubclassOf(typeof(Delegate)) || type.IsSubclassOf(typeof(LuaReference))) return false;
        admin.luaMgr.luaState!.Globals.Set("class", type);
        return Run<bool>("return class == HostObject");
    }
}
