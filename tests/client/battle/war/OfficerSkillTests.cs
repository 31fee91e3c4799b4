using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests the figure that shows an officer's skill.</summary>
public sealed class OfficerSkillTests : BattleFixture
{
    const string Doll = "Doll";
    const int Mesh = 8;
    const uint Skill = 9;

    [Theory]
    [InlineData(SkillMeshLocationType.ESelf, 0f + 2f)]      // 2 metres in front of the own troop, which is at 0.
    [InlineData(SkillMeshLocationType.ETarget, 8f + 2f)]    // 2 metres behind the target, which is at 8.
    public void Figure_appears_fires_hits_and_fades_out_at_the_configured_times(SkillMeshLocationType location, float expectedX)
    {
        new GameObject(Doll).Add<InstancedSkinnedMesh>(static mesh => mesh.name = Doll);
        AddMesh(Mesh, ECombatUnitType.Tank);
        Admin.dataCacheComp.meshDatas[Mesh].MeshNames = [Doll];
        foreach (var effect in (string[])["Flash", "Dirt"]) AddTemplate(effect, GameObject.Template(effect));
        // In the first second, the figure fades in. It fires after 1 second, hits after 2, applies the damage after 3, and then fades out.
        OfficerSkillData skill = new() { Id = Skill };
        skill.MeshData["a"] = new()
        {
            ArmyMesh = Mesh, SkillLocationType = location, ExtraPos = new(0f, 0f, 2f), DamagePercent = 1f,
            AppearEndTime = 1f, AppearTime = 1f, FireDelayDuration = 1f, SkillHitDelay = 2f, DamageDelay = 3f,
            DisAppearStartTime = 4f, DisAppearEndTime = 5f, DisAppearTime = 1f,
            weaponData = new() { MuzzleFlashFxResId = "Flash", DicGroundHitDirtFxResId = new() { [AreaUtil.Biome] = "Dirt" } },
        };
        Admin.dataCacheComp.officerSkillDatas[Skill] = skill;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(8f, 0f, 0f));
        Pass(0.1f, army, target);
        AddOfficer(army, Skill, leftTime: 9000f);
        army.AddOfficerSkillDamage(OfficerName, target, damage: 30, deathIds: null);
        var look = army._bindedCombatTroop!.GetOfficer(OfficerName)!.m_Units[0].m_character!.m_meshes![0]!.m_instance;

        // One part of the skill is due in each second, so check in the middle of each second what can be seen. W is the opacity.
        Pass(0.5f, army, target);
        Assert.Equal(0.5f, look.m_color.W, 0.1f);
        Assert.Equal(0f, Vector3.Distance(new(expectedX, 0f, 0f), look.m_matrix.Translation), 0.001f);
        Assert.Equal((false, false, Hp), Seen());
        Pass(1f, army, target);
        Assert.Equal((true, false, Hp), Seen());
        Pass(1f, army, target);
        Assert.Equal((true, true, Hp), Seen());
        Pass(1f, army, target);
        Assert.Equal((true, true, Hp - 30), Seen());
        Pass(1f, army, target);
        Assert.Equal(0.5f, look.m_color.W, 0.2f);

        // At first, 9 of the 10 seconds of cooldown were left. Now 4.5 more seconds have passed, so 55 % of the cooldown are over. The bar
        // has five steps, and this value is rounded down to a full step.
        Assert.Equal(2f / 5f, army._bindedCombatTroop.GetSkillCDPercent(), 0.01f);

        (bool HasFired, bool HasHit, int Hp) Seen()
        {
            var hasFired = Scenes.FindObject("Flash(Clone)") is not null;
            var hasHit = Scenes.FindObject("Dirt(Clone)") is not null;
            return (hasFired, hasHit, Figures(target)[0].UIHp);
        }
    }

    [Fact]
    public void Figure_without_a_model_shows_its_effects_in_normal_size()
    {
        AddMesh(Mesh, ECombatUnitType.Tank);
        Admin.dataCacheComp.meshDatas[Mesh].FxScale = 3f;
        // Figures come from a pool. This one had a model that enlarges its effects when it was last used.
        var figure = new InstancedOfficer();
        foreach (var mesh in (int[])[Mesh, 0]) figure.InitOfficer(new(), new() { ArmyMesh = mesh }, guildId: Own);
        Assert.Equal(Vector3.One, figure.FxScale);
    }
}
