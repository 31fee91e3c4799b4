using Trelm.Battle;
using Trelm.Map;

namespace Trelm.Tests;

/// <summary>The effects, sounds and camera shakes of a fight. The test object itself plays the sounds, to record them.</summary>
public sealed class ShotEffectTests : BattleFixture, IUnitSounds
{
    /// <summary>The looping sounds that are playing now.</summary>
    readonly HashSet<string> loopingSounds = [];

    /// <summary>All sounds that were started, in their order.</summary>
    readonly List<string> startedSounds = [];

    /// <summary>How often the camera was shaken.</summary>
    int shakeCount;

    public ShotEffectTests()
    {
        BattleStage.Sounds = this;
        BattleStage.ShakeCamera = (_, _) => shakeCount++;
        foreach (var effect in (string[])["flash", "hurt", "trail", "dirt"]) AddTemplate(effect, GameObject.Template(effect));
    }

    public override void Dispose()
    {
        BattleStage.Sounds = null;
        BattleStage.ShakeCamera = null;
        base.Dispose();
    }

    [Fact]
    public void Shots_use_the_muzzles_in_turn_and_show_whether_they_hit()
    {
        Vector3 leftMuzzle = new(-1f, 1f, 0f), rightMuzzle = new(1f, 1f, 0f);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DummyPointDatas = new()
        {
            [(int)ECombatUnitDummyPointSlot.FirePoint] = PointAt(leftMuzzle),
            [(int)ECombatUnitDummyPointSlot.FirePoint + 1] = PointAt(rightMuzzle),
        };
        var weapon = Admin.dataCacheComp.weaponDatas[Gun];
        weapon.FirePointNum = 2;
        weapon.MuzzleFlashFxResId = "flash";
        weapon.HumoidHurtResId = "hurt";
        weapon.BulletTrailResId = "trail";
        weapon.DicGroundHitDirtFxResId = new() { [BiomeType.Grassland] = "dirt" };
        weapon.HitGroundMissLength = 2f;
        weapon.HitGroundMissWidth = 1f;
        // A single shot makes one sound of the weapon and one of the figure's mesh.
        weapon.AudioSingleFire = "bang";
        weapon.NumLimitGroupAudio = 1;
        Admin.dataCacheComp.combatUnitWeaponSoundPaths[MeshOfTanks] = "boom";
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        StartFight(army, target);

        // The first report lowers the target's hit points to 70, so the shot hits. It is a heavy hit, which shakes the camera.
        Shoot(targetHp: 70);
        Assert.Equal([leftMuzzle], PositionsOf("flash"));
        Assert.Equal((1, 0, 1), (PositionsOf("hurt").Count, PositionsOf("dirt").Count, shakeCount));
        Assert.True(Scenes.FindObject("trail(Clone)")!.Transform.Forward.Z > 0.9f);

        // The second report does not change the hit points, so the shot misses and raises dirt near the target.
        Shoot(targetHp: 70);
        Assert.Equal([leftMuzzle, rightMuzzle], PositionsOf("flash"));
        Assert.Single(PositionsOf("hurt"));
        // The target is at Z = 8, and a shot misses it by at most 2 in this direction.
        Assert.InRange(Assert.Single(PositionsOf("dirt")).Z, 8f - 2f, 8f + 2f);
        Assert.Equal(["bang", "boom", "bang", "boom"], startedSounds);
        // The time of reloading begins anew with each shot, and the last one was fired within the last 3 seconds.
        Assert.InRange(Figures(army)[0].fReloadingPastTime, 0f, 3f);

        void Shoot(int targetHp)
        {
            ReportHit(army, Gun, Foe, targetHp, isBreakDown: true);
            Pass(3f, army, target);
        }

        static CombatUnitDummyPoint PointAt(Vector3 position) =>
            new() { additionalMatrix = Matrix.Place(position, Quaternion.Identity, Vector3.One) };
    }

    [Fact]
    public void Weapon_with_several_shots_fires_by_itself_unless_it_reloads()
    {
        const int ReloadingBegins = 1, ReloadingEnds = 2;
        var weapon = Admin.dataCacheComp.weaponDatas[Gun];
        weapon.clipCapacity = 5;
        weapon.shootInterval = 1f;
        weapon.AudioSingleFire = "bang";
        // A shot has a sound of its own only if the number of figures that share a common sound is below this limit. Here, this number is
        // 0, so each shot is heard.
        weapon.NumLimitGroupAudio = 1;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 8f));
        StartFight(army, target);

        // The server sends no messages about the single shots of such a weapon, only about its reloading. The weapon fires about once a
        // second, but not while it reloads. Only a shot that has already begun may still follow.
        Assert.InRange(CountShotSounds(6f), 4, 6);
        army.AddBattleReloading(attackerUnitId: 1, Gun, ReloadingBegins);
        Assert.InRange(CountShotSounds(6f), 0, 1);
        army.AddBattleReloading(attackerUnitId: 1, Gun, ReloadingEnds);
        Assert.InRange(CountShotSounds(6f), 4, 6);

        // With a limit of 0, no shot has a sound of its own.
        weapon.NumLimitGroupAudio = 0;
        Assert.Equal(0, CountShotSounds(6f));

        // A building with this weapon also fires by itself, without a message from the server for each shot.
        weapon.MuzzleFlashFxResId = "flash";
        var building = AddBuilding(Foe, id: 5);
        building._bindedCombatBuilding!.SetServerAttackTarget(Figures(army)[0]);
        building._bindedCombatBuilding.ChangeStateToAttack();
        Pass(6f, building);
        Assert.InRange(PositionsOf("flash").Count, 4, 6);

        int CountShotSounds(float seconds)
        {
            startedSounds.Clear();
            Pass(seconds, army, target);
            return startedSounds.Count;
        }
    }

    [Fact]
    public void Turret_makes_a_sound_only_while_it_turns()
    {
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfTanks];
        mesh.strAudoTurretRot = "turn";
        // A waiting tank plays its normal idle clip, and from time to time the special one, in which the turret turns.
        mesh.IdleAnimIndex = 0;
        mesh.SpecialIdleAnimIndex = 1;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, -8f));
        // The target is behind the tank. The troop faces it at once, but the turret has to turn, which takes less than 2.5 seconds.
        StartFight(army, target);
        Pass(0.5f, army, target);
        Assert.Equal(["turn"], loopingSounds);
        Assert.Equal(-Vector3.UnitZ, army._bindedCombatTroop!.forward);
        Pass(2f, army, target);
        Assert.Empty(loopingSounds);

        // A tank that waits turns its turret from time to time.
        army.SetIsBattle(false);
        for (var i = 0; i < 600 && loopingSounds.Count == 0; i++) Pass(0.5f, army);
        Assert.Equal(["turn"], loopingSounds);
        // After 8 seconds, this clip is over.
        Pass(8f, army);
        Assert.Empty(loopingSounds);
    }

    [Fact]
    public void Only_the_players_troops_have_voices_for_injury_and_death()
    {
        var configuration = Admin.dataCacheComp.armyDatas[Soldiers];
        configuration.sdTroopInjury = "injury";
        configuration.sdTroopDead = "death";
        foreach (var owner in (uint[])[Foe, Own])
        {
            // With 10 of its 100 hit points, the troop is badly injured. Then its only soldier dies.
            var army = AddArmy(owner, Soldiers, count: 1);
            Figures(army)[0].LogicHp = 10;
            Figures(army)[0].Hurted(attacker: null, isDead: false, deltaHp: 90, EKillType.eNormal);
            army.SetBattleMsgImmediate(NoFigure, newHp: 0, aoeDamage: 0, deathIds: [1]);
        }
        // Each voice was heard only once: for the second army, which belongs to the player.
        Assert.Equal(["injury", "death"], startedSounds);
    }

    [Theory]
    [InlineData((int)BaseBullet.BulletType.eNone)]      // The shot has no projectile and hits at once.
    [InlineData((int)BaseBullet.BulletType.eParabola)]
    public void Camera_shakes_when_the_player_destroys_a_tank(int bulletType)
    {
        var weapon = Admin.dataCacheComp.weaponDatas[Gun];
        weapon.BulletType = bulletType;
        // The parameters of a shell are the smallest and the largest angle at which it is fired, and its vertical acceleration.
        weapon.BulletParams = [45f, 45f, -10f];
        // The tanks have a single death clip, and the camera shakes as soon as it begins.
        var mesh = Admin.dataCacheComp.meshDatas[MeshOfTanks];
        mesh.DeathWeight = [1f];
        mesh.DeathCameraShockDelay = [0f];
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Tanks, count: 1, new(0f, 0f, 8f));
        StartFight(army, target);
        ReportHit(army, Gun, Foe, targetHp: 0, isKill: true);
        Pass(3f, army, target);
        Assert.Equal(1, shakeCount);
    }

    /// <summary>Returns the positions of all effects that were spawned with this resource id.</summary>
    static List<Vector3> PositionsOf(string effect) =>
        [.. Scenes.FindAll<Transform>().Where(node => node.Name == $"{effect}(Clone)").Select(static node => node.Position)];

    int Play(string sound, bool isLoop)
    {
        startedSounds.Add(sound);
        if (isLoop) loopingSounds.Add(sound);
        return 0;
    }

    int IUnitSounds.Play3D(string evt, InstancedCombatUnit unit, bool isLoop) => Play(evt, isLoop);

    int IUnitSounds.Play3D(string evt, Vector3 position, int unitsCount, bool isLoop, float minDist, float maxDist, float volume) =>
        Play(evt, isLoop);

    int IUnitSounds.Stop(string evt, int id)
    {
        loopingSounds.Remove(evt);
        return -1;
    }

    void IUnitSounds.SetAudioPostion(string evt, int id, Vector3 position) { }
}
