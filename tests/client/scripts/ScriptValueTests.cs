using System.Reflection;
using Trelm.Battle;
using Trelm.Scripts;
using Trelm.Shell;
using Trelm.UI;

namespace Trelm.Tests;

/// <summary>Scripts can read and change the values that they get from the client.</summary>
public sealed class ScriptValueTests : ScriptedTest
{
    const BindingFlags Declared = BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>Types without members for scripts. Scripts only store their objects and pass them to other functions.</summary>
    static readonly string[] handles =
    [
        "Animation", "Collider", "Component", "EngineObject", "Font", "GameObject", "Material", "Mesh", "MeshRenderer", "ParticleSystem",
        "RenderTexture", "Renderer", "Shader", "SoundSource", "TextMesh", "Texture", "Texture2D", "Transform",
        "AnimationSystem", "ArtilleryAttackRange", "ArtilleryEntrenchment", "BakeFrustumHmap", "BuildingNumbers", "BuildingSign",
        "BulletSystem", "CombatTroopFSM", "CombatUnitBoxInstanced", "DamageMgr", "EmbattleManager", "GameConnection", "HardInjuredSmoke",
        "InfantryBunker", "InstancedForceManager", "InstancedThread", "LuaMgr", "MsgDispatcher", "ObjCache", "PictureAtlas", "QTElement",
        "SectorManagerInstance", "SelectedHalo", "SensitiveHashWordNode", "TickGroup", "TroopNumbers", "TroopSign", "TroopSounds",
        "UnitSelectedHalo", "UnitWeapon", "VehicleSmokeParticle", "ZoomScaleObj",
    ];

    [Theory]
    [InlineData(
        "local c = LuaAssistantCommonUtil.CreateAnimationCurve() c:AddKey(0, 1) c:AddKey(2, 5) c:RemoveKey(0) "
        // The curve has one key left, at the time 2. Its value 5 also applies to all later times.
        + "return c:GetCount() .. ' ' .. c:GetDuration() .. ' ' .. c:GetValue(9)", "1 2 5")]
    [InlineData(
        "local places = house.cachedHideObjPoses places[1].y = 4 house.cachedHideObjPoses = places "
        + "return house:GetBuildingHidePos().y", "4")]
    [InlineData(
        "DataCacheUtil.CreateBuildingData(7, 'fires', 'burns', 'falls', 2) return DataCacheUtil.TryGetBuildingData(7).damage_eff", "burns")]
    [InlineData("sign.infos[1].depth = 3 return sign.infos[1].depth", "3")]
    [InlineData("effect.isAdaptClipShader = true return effect.IsAdaptClipShader", "true")]     // The property returns the field.
    [InlineData("return AnimationScheduleManager.IsEmpty()", "true")]
    [InlineData("figure.m_startSmokeFxObj = place return figure.m_startSmokeFxObj == place", "true")]
    // A script that has not played a sound yet has no path, and the id -1. Stop returns this id.
    [InlineData("return sounds:IsPlaying(nil, sounds:Stop(nil, -1))", "false")]
    // Scripts can assign these values, but the client ignores them.
    [InlineData("figure.uTypeCount = 5 return figure.uTypeCount", "0")]
    [InlineData("sounds.MusicPlayer = nil return sounds.MusicPlayer", "nil")]
    [InlineData("local sound = UIButtonSFX.SFXInfo.New() sound.name = 'click' return sound.name", "nil")]
    // Scripts pass nil for what they do not have, such as an officer, a name or a sound.
    [InlineData("troop.m_mainOfficerId = nil return troop:IsHaveOfficer()", "false")]
    [InlineData("army:AddOfficerSkillDamage(nil, army, 5) return army:GetOfficerSkillDamageNum(nil)", "1")]
    [InlineData("army:UpdateOfficer(1, 'anna', 0, 0, 0, 0, 0, nil) return troop:GetOfficerIcon('anna')", "")]
    [InlineData(
        "troop:InitHeadBar(nil, 0, nil, 0, false, 0, '', Color.New(1, 1, 1), false) army:SetName(nil) army:SetMilltary(nil) return 'shown'",
        "shown")]
    [InlineData("building:SetObjectFromLua(nil, place) return building:SpawnObj(nil) == place", "true")]
    [InlineData("house.m_ProduceAnimName = nil house:ChangeStateToProduce(true) return house.m_ProduceAnimName", "nil")]
    [InlineData("button.EventPath = nil button:PlayOneShot() return button.EventPath", "nil")]
    [InlineData("sign.infos = nil sign:UpdateDepth(3) return #sign.infos", "0")]
    [InlineData("message:SetText('hello', 20, nil) return 'shown'", "shown")]
    [InlineData("behaviour.LuaPath = nil behaviour.userData = nil return behaviour.LuaPath .. #behaviour.userData", "0")]
    [InlineData("window.LuaPath = nil return window.LuaPath", "")]
    public void Scripts_read_and_write_values_of_the_client(string script, string result)
    {
        var place = new GameObject("place");
        var globals = admin.luaMgr.luaState!.Globals;
        globals.Set("place", place);
        globals.Set("house", place.Add<ProduceBuildingAnimCtrl>(house =>
        {
            house.hideObjs = [place];
            house.m_Animation = place.Add<Animation>();
        }));
        globals.Set("sign", place.Add<HeadBarDepth>(sign => sign.infos = [new()]));
        globals.Set("effect", place.Add<UIFx>());
        globals.Set("figure", new InstancedTank());
        globals.Set("sounds", place.Add<AudioManager>());
        var army = new BaseUnit(BaseUnit.Army);
        army.CreateArmyCombatTroop(default);
        globals.Set("army", army);
        globals.Set("troop", army.GetBindedTroop());
        globals.Set("building", new CombatBuildingIns());
        globals.Set("button", place.Add<UIButtonSFX>());
        globals.Set("message", place.Add<RichText>());
        globals.Set("behaviour", place.Add<LuaBehaviour>());
        globals.Set("window", place.Add<UILuaBase>());
        Assert.Equal(result, Run<string>($"return tostring((function() {script} end)())"));
    }

    [Fact]
    public void Scripts_can_set_shader_properties()
    {
        Run("ProduceBuildingAnimCtrl.cachedMatProperty:SetFloat('_Burns', 4)");
        Assert.Equal(4f, ProduceBuildingAnimCtrl.cachedMatProperty.GetFloat("_Burns"));
    }

    /// <summary>
    /// If this test reports a new type, mark the members that scripts need as exposed. If scripts only store the objects of this type and
    /// pass them to other functions, add the type to the list <see cref="handles"/> instead.
    /// </summary>
    [Fact]
    public void Only_listed_types_have_no_members_for_scripts()
    {
        // A handle is a type without members for scripts. Look for handles among all values that scripts can get.
        var foundHandles = from type in typeof(EntityAdmin).Assembly.GetTypes()
            from member in GetMembersForScripts(type)
            from valueType in GetReturnedTypes(member).SelectMany(GetElementTypes)
            where IsHandle(valueType)
            select valueType.Name;
        Assert.Equal(handles.Order(StringComparer.Ordinal), foundHandles.Distinct().Order(StringComparer.Ordinal));
    }

    /// <summary>
    /// Returns the members of a type that scripts can use. If the type is exposed, these are all public members except for those that are
    /// marked as not exposed. Otherwise, they are the members that are marked as exposed.
    /// </summary>
    static IEnumerable<MemberInfo> GetMembersForScripts(Type type) =>
        type.IsDefined(typeof(ExposedAttribute), false)
            ? type.GetMembers(Declared).Where(member => !member.IsDefined(typeof(NotExposedAttribute)))
            : type.GetMembers(Declared | BindingFlags.NonPublic).Where(member => member.IsDefined(typeof(ExposedAttribute)));

    /// <summary>Returns the types of the values that scripts get from a member.</summary>
    static IEnumerable<Type> GetReturnedTypes(MemberInfo member) => member switch
    {
        MethodInfo { IsSpecialName: false } method =>
            [method.ReturnType, .. method.GetParameters().Select(parameter => parameter.ParameterType).Where(type => type.IsByRef)],
        FieldInfo field => [field.FieldType],
        PropertyInfo property => [property.PropertyType],
        _ => [],
    };

    /// <summary>Returns the types of the elements of a collection, or the type itself when it is no collection.</summary>
    static IEnumerable<Type> GetElementTypes(Type type)
    {
        if (type.HasElementType) return GetElementTypes(type.GetElementType()!);
        return type.IsGenericType ? type.GetGenericArguments().SelectMany(GetElementTypes) : [type];
    }

    /// <summary>
    /// Returns true for a type without members for scripts. Scripts can only store its objects and pass them to other functions.
    /// </summary>
    bool IsHandle(Type type)
    {
        // Only classes of this project can be handles. Numbers, structs and texts become Lua values.
        if (type.IsValueType || type.IsGenericParameter) return false;
        if (type.Namespace?.StartsWith("Trelm", StringComparison.Ordinal) != true) return false;
        // Delegates and references to Lua objects become Lua functions and tables.
        if (type.IsSubclassOf(typeof(Delegate)) || type.IsSubclassOf(typeof(LuaReference))) return false;
        // A type without members for scripts has no class of its own in Lua. Scripts see the general class HostObject instead.
        admin.luaMgr.luaState!.Globals.Set("class", type);
        return Run<bool>("return class == HostObject");
    }
}
