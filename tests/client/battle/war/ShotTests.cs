using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>What flies, from the muzzle to what it leaves where it lands.</summary>
public sealed class ShotTests : BattleFixture
{
    readonly WeaponData gun;

    public ShotTests()
    {
        gun = Admin.dataCacheComp.weaponDatas[Gun];
        (gun.BulletTrailResId, gun.DicGroundHitDirtFxResId, gun.CraterFxResId) = ("Shell", new() { [AreaUtil.Biome] = "Dirt" }, "Crater");
        foreach (var effect in (string[])["Dirt", "Crater", "Sparks", "Splinter", "Puff", "Breach"]) AddTemplate(effect, GameObject.Template(effect));
        var (shell, body) = (GameObject.Template("Shell"), GameObject.Template("body"));
        body.Transform.SetParent(shell.Transform);
        shell.Add<BulletTrail>(trail => trail.BulletGameObject = body);
        AddTemplate("Shell", shell);
    }

    [Fact]
    public void A_shell_flies_in_an_arc_and_hurts_where_it_comes_down()
    {
        (gun.BulletType, gun.BulletParams) = ((int)BaseBullet.BulletType.eParabola, [45f, 45f, -10f]);
        Admin.dataCacheComp.meshDatas[1].DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.FirePoint] = new() { additionalMatrix = Matrix.Place(Vector3.UnitY, Quaternion.Identity, Vector3.One) } };
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 10f)));
        for (var left = 60; left > 0; left -= 40)
        {
            Fire(army, target, left);
            Pass(0.7f, target);
            var shell = Find("Shell");
            Assert.Equal(0f, Vector3.Distance(new(0f, 3.27f, 4.72f), shell.Position), 0.2f);
            Assert.Equal(0f, Vector3.Distance(Vector3.UnitZ, shell.Forward), 0.1f);
            Assert.Equal((left + 40, true), (Figures(target)[0].UIHp, shell.Children[0].Object.ActiveSelf));
            Pass(0.8f, target);
            // its ribbon fades
            Assert.Equal((left, false, true), (Figures(target)[0].UIHp, shell.Children[0].Object.ActiveSelf, shell.Object.ActiveInHierarchy));
            Assert.Equal((new Vector3(0f, 0f, 10f), new Vector3(0f, 0f, 10f)), (Find("Dirt").Position, Find("Crater").Position));
            Pass(1f, target);
        }
    }

    [Fact]
    public void A_shell_falls_on_whom_nobody_has_seen_yet()
    {
        AddDoll();
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        Admin.dataCacheComp.meshDatas[1].DummyPointDatas = new() { [(int)ECombatUnitDummyPointSlot.FirePoint] = new(), [(int)ECombatUnitDummyPointSlot.HurtPoint] = new() };
        var (army, target) = (AddArmy(Own, Tanks, 1, new(1000f, 0f, 0f)), AddArmy(Foe, Tanks, 1, new(1000f, 0f, 10f)));
        target._bindedCombatTroop!.isForceHide = true;
        Pass(0.1f, army, target);
        Figures(army)[0].DrawSelf();
        Fire(army, target, 60);
        Pass(3f, target);
        Assert.Equal(60, Figures(target)[0].UIHp);
    }

    [Fact]
    public void A_near_miss_decides_where_an_explosion_throws_a_soldier()
    {
        (gun.BulletType, gun.HitGroundMissWidth, gun.IsFry) = ((int)BaseBullet.BulletType.eParabola, 3f, true);
        Admin.dataCacheComp.meshDatas[2].DeathFlyProbability = 1f;
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 10f)));
        var soldier = (InstancedInfantry)Figures(target)[0];
        Figures(army)[0].MainWeapon.Fire(soldier);
        Pass(3f, target);
        Assert.Equal((Hp, Find("Dirt").Position), (soldier.UIHp, soldier.position + soldier.m_shellPos));
        army.AddBattleDamage(1, Gun, Foe, 1, 1, 0, 0, isKill: true, isBreakDown: false, []);
        Figures(army)[0].MainWeapon.Fire(soldier);
        Pass(3f, target);
        Assert.True(soldier.animationSys.CheckIsDeathFly(true));
    }

    [Fact]
    public void Neither_shots_nor_the_dead_come_along_to_another_map()
    {
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Soldiers, 1, new(0f, 0f, 10f)));
        var soldier = Figures(target)[0];
        Fire(army, target, 60);
        soldier.ChangeStateToDead(EKillType.eNormal);
        Pass(0.1f, target);
        Assert.True(Find("Shell").Position.Length() < 10f && soldier.m_character is not null);
        Admin.OnChangeMap();
        // its pool has put the shell out of sight
        Assert.True(Find("Shell").Position.Length() > 1000f && soldier.m_character is null);
    }

    [Fact]
    public void A_bullet_glances_off_a_hull_or_breaks_it()
    {
        (gun.BulletType, gun.BulletParams, gun.VehicleBreakFxResId) = ((int)BaseBullet.BulletType.eStraight, [20f], "Breach");
        (gun.BounceProbability, gun.BounceMinDistance, gun.BounceMaxDistance) = (1f, 3f, 3f);
        (gun.BounceFxResId, gun.BounceBulletResId, gun.DicBounceGroundHitDirtFxResId) = ("Sparks", "Splinter", new() { [AreaUtil.Biome] = "Puff" });
        Admin.dataCacheComp.meshDatas[1].TankBodySize = [4f, 2f, 2f];
        var (army, target) = (AddArmy(Own, Tanks, 1, default), AddArmy(Foe, Tanks, 1, new(0f, 0f, 10f)));
        Pass(0.1f, target);
        Fire(army, target, 60);
        Pass(0.2f, target);
        Assert.InRange(Find("Shell").Position.Z, 3f, 6f);
        Pass(0.3f, target);
        Assert.Equal((60, 8f, Vector3.One), (Figures(target)[0].UIHp, Find("Sparks").Position.Z, Find("Sparks").LocalScale));
        Assert.True(Find("Sparks").Forward.Z < 0f && Find("Splinter").Position.Z < 8f);
        Pass(1f, target);
        Assert.True(Find("Puff").Position is { Y: 0f, Z: < 8f });

        Fire(army, target, 20, isBreakDown: true);
        Pass(0.5f, target);
        Assert.Equal(8f, Find("Breach").Position.Z);
    }

    [Fact]
    public void Each_flight_has_a_ribbon_of_its_own()
    {
        new GameObject("camera").Add<Camera>().IsMain = true;
        new GameObject("ribbons").Add<BulletTrailManager>();
        var trail = new GameObject("shell").Add<BulletTrail>(static trail =>
            (trail.colorOverTime, trail.uvSpeed) = (new() { Colors = [new(Color.Red, 0f), new(Color.Green, 1f)] }, 1f));
        for (var flight = 1f; flight <= 2f; flight++)
        {
            trail.Transform.Position = new(flight, 0f, 0f);
            trail.Begin(1f);
            for (var i = 1; i <= 4; i++)
            {
                trail.Transform.Position = new(flight, 0f, i);
                GameLoop.Step(0.1f);
            }
            var ribbon = Scenes.FindObject("trailObj")!.Get<MeshRenderer>()!.Mesh!;
            Assert.Equal([1f, 1f, 2f, 2f, 3f, 3f, 4f, 4f], ribbon.Positions.Span.ToArray().Select(point => point.Z));
            Assert.All(ribbon.Positions.Span.ToArray(), point => Assert.Equal(flight, point.X));
            Assert.Equal([0.2f, -0.2f, 0.2f, -0.2f, 0.2f, -0.2f, 0.2f, -0.2f], ribbon.Normals.Span.ToArray().Select(side => side.Z));
            // it cools down, and its texture runs along
            Assert.InRange(ribbon.Colors.Span[0].G, 0.1f, 0.9f);
            Assert.Equal(0.4f, ribbon.Uv0.Span[0].X, 0.01f);
            Assert.Equal([0, 1, 2, 3], ribbon.GetIndices()[..6].ToArray().Distinct().Order());
            trail.SetActive(false);
            GameLoop.Step(0.1f);
            Assert.Equal(0, ribbon.Positions.Span.Length);
        }
    }

    static Transform Find(string effect) => Scenes.FindObject($"{effect}(Clone)")!.Transform;

    static void Fire(BaseUnit army, BaseUnit target, int left, bool isBreakDown = false)
    {
        army.AddBattleDamage(1, Gun, target.ownerId, target.uniqueId, 1, left, 0, isKill: false, isBreakDown, []);
        Figures(army)[0].MainWeapon.Fire(Figures(target)[0]);
    }
}
