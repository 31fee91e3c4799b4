using Trelm.Battle;
using Trelm.Foundation;

namespace Trelm.Tests;

/// <summary>Tests that figures continue what they are doing when their army gets other meshes or weapons.</summary>
public sealed class MeshChangeTests : BattleFixture
{
    /// <summary>Adds a second mesh for each kind of army, and a script that selects it when the mesh changes.</summary>
    public MeshChangeTests()
    {
        // The script below gives each army a new mesh. Its id is that of the army plus 1.
        AddMesh((int)Tanks + 1, ECombatUnitType.Tank);
        AddMesh((int)Soldiers + 1, ECombatUnitType.Humanoid);
        AddMesh((int)Guns + 1, ECombatUnitType.TowedArtillery);
        AddFigureMesh();
        // Each mesh has one attachment, because a test checks that a figure gets that of its new mesh.
        foreach (var mesh in Admin.dataCacheComp.meshDatas.Values) mesh.AttachmentDatas = [new()];
        Admin.luaMgr.Open().RunText("""
            luaEntityAdminInst = { DataConfigUtil = { GetConfigDataCombatUnitArmyMeshId = function(army) return army + 1 end } }
            """);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Soldiers_continue_to_fire_after_a_change_of_mesh_or_weapon(bool changesMesh)
    {
        var attacker = AddArmy(Own, Soldiers, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 6f));
        StartFight(attacker, target);
        Pass(3f, attacker, target);
        if (changesMesh) attacker.ChangeTroopMesh(isEnemy: false);
        else attacker.SetTroopWeapons(mainWeaponId: Gun, secondaryWeaponId: 0);
        // With another mesh, the soldier still has its rifle.
        ReportHit(attacker, changesMesh ? Rifle : Gun, Foe, targetHp: 70);
        Pass(2f, attacker, target);
        Assert.Equal(70, Figures(target)[0].UIHp);
    }

    [Fact]
    public void Figure_that_stands_still_plays_a_clip_of_its_new_mesh_at_once()
    {
        var army = AddArmy(Own, Soldiers, count: 1);
        army.ChangeTroopMesh(isEnemy: false);
        // A figure is ready when its mesh plays a clip.
        Assert.True(Figures(army)[0].isReady);
    }

    [Fact]
    public void Towed_gun_stays_folded_behind_its_truck()
    {
        var army = AddArmy(Own, Guns, count: 1);
        Pass(1f, army);
        army.ChangeTroopMesh(isEnemy: false);
        Pass(1f, army);
        var truck = ((InstancedTowedArtillery)Figures(army)[0]).m_towTruck!;
        Assert.Equal((true, true), (truck.IsGunFolded, truck.isEnableDraw));
    }

    [Fact]
    public void Monster_with_a_new_mesh_keeps_its_colour_its_level_up_light_and_its_attachment()
    {
        // The id of a monster has no influence on its look, so this test uses none.
        const int UnknownMonster = -1;
        var army = AddArmy(Foe, Tanks, count: 1);
        army.SetMonsterData(isMonster: true, UnknownMonster, isAllianceMonster: false);
        // Replace figure 1 by figure 2, which is created as a figure of a monster. Then raise its level from 1 to 2.
        army.UpdateCombatTroop(unitLv: 1, unitIds: [2], serverHps: [Hp], isBattle: false, recoverTs: 0, mainBaseDoor: default);
        MapUnitUtil.SetInstancedCombatUnitLvUp(Foe, DefaultArmyId, unitId: 2, level: 2);
        Assert.Equal(2, MapUnitUtil.GetInstancedCombatById(Foe, DefaultArmyId, unitId: 2)!.SoldierLevel);
        Pass(0.1f, army);

        // X and Y control the light of the level-up, which moves over the figure. Z is 1 because the army is a monster, which has weaker
        // colours. Check that there are such values before the change, because otherwise there would be nothing to keep.
        var before = ShaderParameters();
        Assert.NotEqual((0f, 0f), (before.X, before.Z));
        army.ChangeTroopMesh(isEnemy: true);
        Pass(0.1f, army);
        Assert.Equal(before, ShaderParameters());
        // The old attachment was replaced by that of the new mesh, so there is still only one.
        Assert.Single(Figures(army)[0].m_character!.m_meshes![0]!.m_instance.m_attachments);

        // The figure has only half of its hit points now. When the level-up light ends after 2.5 seconds, the light of a recovering figure
        // follows, for which Y is 2.
        army.UpdateRecoverSpeed(1f);
        var now = TimeStampUtil.GetServerTime() / 1000;
        army.UpdateCombatTroop(unitLv: 1, unitIds: [2], serverHps: [Hp / 2], isBattle: false, recoverTs: now, mainBaseDoor: default);
        Pass(3f, army);
        Assert.Equal(2f, ShaderParameters().Y);
        army.UpdateRecoverSpeed(0f);
        Pass(0.1f, army);
        Assert.Equal(0f, ShaderParameters().Y);

        // Monsters of another alliance have the colour of enemies. Figure 3 is created as such a monster.
        army.SetMonsterData(isMonster: true, UnknownMonster, isAllianceMonster: true);
        army.UpdateCombatTroop(unitLv: 1, unitIds: [2, 3], serverHps: null, isBattle: false, recoverTs: 0, mainBaseDoor: default);
        Assert.Equal(ConstantDefine.kCombatUnitEnemyColor, Figures(army)[1].m_character!.m_meshes![0]!.m_instance.m_color);

        Vector4 ShaderParameters()
        {
            var figure = MapUnitUtil.GetInstancedCombatById(Foe, DefaultArmyId, unitId: 2)!;
            return figure.m_character!.m_meshes![0]!.m_instance.m_parameters_3;
        }
    }
}
