using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>What is seen, heard and felt of a fight.</summary>
public sealed class ShotEffectTests : BattleFixture, IUnitSounds
{
    readonly HashSet<string> playing = [];
    readonly List<string> played = [];
    int shakes;

    public ShotEffectTests()
    {
        BattleStage.Sounds = this;
        BattleStage.ShakeCamera = (_, _) => shakes++;
        foreach (var effect in (string[])["flash", "hurt", "trail", "dirt"]) AddTemplate(effect, GameObject.Template(effect));
    }

    public override void Dispose()
    {
        (BattleStage.Sounds, BattleStage.ShakeCamera) = (null, null);
        base.Dispose();
    }

    [Fact]
    public void A_shot_leaves_the_next_barrel_and_strikes_or_strays()
    {
        Vector3 left = new(-1f, 1f, 0f), right = new(1f, 1f, 0f);
        Admin.dataCacheComp.meshDatas[1].DummyPointDatas = new()
        {
            [(int)ECombatUnitDummyPointSlot.FirePoint] = new() { additionalMatrix = Matrix.Place(left, Quaternion.Identity, Vector3.One) },
            [(int)ECombatUnitDummyPointSlot.FirePoint + 1] = new() { additionalMatrix = Matrix.Place(right, Quaternion.Identity, Vector3.One) },
        };
        var weapon = Admin.dataCacheComp.weaponDatas[Gun];
        (weapon.FirePointNum, weapon.MuzzleFlashFxResId, weapon.HumoidHurtResId, weapon.BulletTrailResId) = (2, "flash", "hurt", "trail");
        (weapon.DicGroundHitDirtFxResId, weapon.HitGroundMissLength, weapon.HitGroundMissWidth) = (new() { [BiomeType.Grassland] = "dirt" }, 2f, 1f);
        (weapon.AudioSingleFire, weapon.NumLimitGroupAudio, Admin.dataCacheComp.combatUnitWeaponSoundPaths[1]) = ("bang", 1, "boom");
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f)));
        Meet(army, target);

        Shoot(targetHp: 70);
        Assert.Equal([left], Places("flash"));
        Assert.Equal((1, 0, 1), (Places("hurt").Count, Places("dirt").Count, shakes));
        Assert.True(Scenes.FindObject("trail(Clone)")!.Transform.Forward.Z > 0.9f);

        Shoot(targetHp: 70);
        Assert.Equal([left, right], Places("flash"));
        Assert.Single(Places("hurt"));
        Assert.InRange(Assert.Single(Places("dirt")).Z, 6f, 10f);
        Assert.Equal(["bang", "boom", "bang", "boom"], played);
        Assert.InRange(Figures(army)[0].fReloadingPastTime, 0f, 3f);

        void Shoot(int targetHp)
        {
            army.AddBattleDamage(1, Gun, Foe, 1, 1, targetHp, 0, isKill: false, isBreakDown: true, []);
            Pass(3f, army, target);
        }
    }

    [Fact]
    public void A_weapon_with_many_shots_fires_by_itself_unless_it_reloads()
    {
        var weapon = Admin.dataCacheComp.weaponDatas[Gun];
        (weapon.clipCapacity, weapon.shootInterval, weapon.AudioSingleFire, weapon.NumLimitGroupAudio) = (5, 1f, "bang", 1);
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 8f)));
        Meet(army, target);
        Assert.InRange(ShotsIn(6f), 4, 6);
        army.AddBattleReloading(1, Gun, 1);
        Assert.InRange(ShotsIn(6f), 0, 1);
        army.AddBattleReloading(1, Gun, 2);
        Assert.InRange(ShotsIn(6f), 4, 6);
        // where many fire, one sound stands for all
        weapon.NumLimitGroupAudio = 0;
        Assert.Equal(0, ShotsIn(6f));

        // so does a building
        weapon.MuzzleFlashFxResId = "flash";
        var depot = AddBuilding(Foe, 5);
        depot._bindedCombatBuilding!.SetServerAttackTarget(Figures(army)[0]);
        depot._bindedCombatBuilding.ChangeStateToAttack();
        Pass(6f, depot);
        Assert.InRange(Places("flash").Count, 4, 6);

        int ShotsIn(float seconds)
        {
            played.Clear();
            Pass(seconds, army, target);
            return played.Count;
        }
    }

    [Fact]
    public void A_turret_is_heard_as_long_as_it_turns()
    {
        var mesh = Admin.dataCacheComp.meshDatas[1];
        (mesh.strAudoTurretRot, mesh.IdleAnimIndex, mesh.SpecialIdleAnimIndex) = ("turn", 0, 1);
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, -8f)));
        Meet(army, target);
        Pass(0.5f, army, target);
        Assert.Equal(["turn"], playing);
        Assert.Equal(-Vector3.UnitZ, army._bindedCombatTroop!.forward);
        Pass(2f, army, target);
        Assert.Empty(playing);

        // sometimes it looks around
        army.SetIsBattle(false);
        for (var i = 0; i < 600 && playing.Count == 0; i++) Pass(0.5f, army);
        Assert.Equal(["turn"], playing);
        Pass(8f, army);
        Assert.Empty(playing);
    }

    [Fact]
    public void The_players_own_troops_are_heard_when_they_suffer_and_when_they_fall()
    {
        var record = Admin.dataCacheComp.armyDatas[Soldiers];
        (record.sdTroopInjury, record.sdTroopDead) = ("injury", "death");
        foreach (var owner in (uint[])[Foe, Own])
        {
            var army = AddArmy(owner, Soldiers, 1, default);
            Figures(army)[0].LogicHp = 10;
            Figures(army)[0].Hurted(null, isDead: false, 90, EKillType.eNormal);
            army.SetBattleMsgImmediate(0, 0, 0, [1]);
        }
        Assert.Equal(["injury", "death"], played);
    }

    [Theory]
    [InlineData(0)]
    [InlineData((int)BaseBullet.BulletType.eParabola)]
    public void The_end_of_a_tank_that_fought_the_player_is_felt(int bullet)
    {
        (Admin.dataCacheComp.weaponDatas[Gun].BulletType, Admin.dataCacheComp.weaponDatas[Gun].BulletParams) = (bullet, [45f, 45f, -10f]);
        var mesh = Admin.dataCacheComp.meshDatas[1];
        (mesh.DeathWeight, mesh.DeathCameraShockDelay) = ([1f], [0f]);
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Tanks, 1, new(0f, 0f, 8f)));
        Meet(army, target);
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        Pass(3f, army, target);
        Assert.Equal(1, shakes);
    }

    static List<Vector3> Places(string effect) => [.. Scenes.FindAll<Transform>().Where(shown => shown.Name == $"{effect}(Clone)").Select(static shown => shown.Position)];

    int Play(string sound, bool isLoop)
    {
        played.Add(sound);
        if (isLoop) playing.Add(sound);
        return 0;
    }

    int IUnitSounds.Play3D(string evt, InstancedCombatUnit unit, bool isLoop) => Play(evt, isLoop);
    int IUnitSounds.Play3D(string evt, Vector3 position, int unitsCount, bool isLoop, float minDist, float maxDist, float volume) => Play(evt, isLoop);

    int IUnitSounds.Stop(string evt, int id)
    {
        playing.Remove(evt);
        return -1;
    }

    void IUnitSounds.SetAudioPostion(string evt, int id, Vector3 position) { }
}
