using Trelm.Battle;

namespace Trelm.Tests;

/// <summary>Tests projectiles from the muzzle to the effects at the impact.</summary>
public sealed class ShotTests : BattleFixture
{
    const int FirePoint = (int)ECombatUnitDummyPointSlot.FirePoint;

    readonly WeaponData gun;

    /// <summary>
    /// Gives the gun a visible shell, and adds all effects of these tests. The shell has a trail, and a body that disappears at the impact.
    /// </summary>
    public ShotTests()
    {
        gun = Admin.dataCacheComp.weaponDatas[Gun];
        gun.BulletTrailResId = "Shell";
        gun.DicGroundHitDirtFxResId = new() { [AreaUtil.Biome] = "Dirt" };
        gun.CraterFxResId = "Crater";
        string[] effects = ["Dirt", "Crater", "Sparks", "Splinter", "Puff", "Breach"];
        foreach (var effect in effects) AddTemplate(effect, GameObject.Template(effect));
        var shell = GameObject.Template("Shell");
        var body = GameObject.Template("body");
        body.Transform.SetParent(shell.Transform);
        shell.Add<BulletTrail>(trail => trail.BulletGameObject = body);
        AddTemplate("Shell", shell);
    }

    [Fact]
    public void Shell_flies_in_an_arc_and_damages_the_target_when_it_lands()
    {
        // The parameters of a shell are its smallest and its largest angle at the start, and its vertical acceleration. This one always
        // starts at an angle of 45 degrees, so its horizontal and its vertical speed are equal.
        const float MuzzleHeight = 1f, Distance = 10f, Gravity = 10f;
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        gun.BulletParams = [45f, 45f, -Gravity];
        var muzzle = Matrix.Place(new(0f, MuzzleHeight, 0f), Quaternion.Identity, Vector3.One);
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DummyPointDatas = new() { [FirePoint] = new() { additionalMatrix = muzzle } };
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, Distance));

        // The shell rises and flies forward with the same speed. It lands at the time t for which both of these are true:
        // MuzzleHeight + speed * t - Gravity * t² / 2 = 0 (its height) and speed * t = Distance.
        var flightTime = MathF.Sqrt(2f * (MuzzleHeight + Distance) / Gravity);
        var speed = Distance / flightTime;
        // Each of the two shots takes 40 hit points.
        foreach (var hpLeft in (int[])[60, 20])
        {
            Fire(army, target, hpLeft);

            // In the middle of the flight of about 1.5 seconds, the shell is at its highest point and points forward.
            const float Time = 0.7f;
            Pass(Time, target);
            var shell = Find("Shell");
            Vector3 expectedPosition = new(0f, MuzzleHeight + speed * Time - Gravity * Time * Time / 2f, speed * Time);
            Assert.Equal(0f, Vector3.Distance(expectedPosition, shell.Position), 0.2f);
            Assert.Equal(0f, Vector3.Distance(Vector3.UnitZ, shell.Forward), 0.1f);
            Assert.Equal((hpLeft + 40, true), (Figures(target)[0].UIHp, shell.Children[0].Object.ActiveSelf));

            Pass(0.8f, target);
            // The body of the shell is hidden, but the shell stays active while its trail fades out.
            var body = shell.Children[0].Object;
            Assert.Equal((hpLeft, false, true), (Figures(target)[0].UIHp, body.ActiveSelf, shell.Object.ActiveInHierarchy));
            Vector3 impact = new(0f, 0f, Distance);
            Assert.Equal((impact, impact), (Find("Dirt").Position, Find("Crater").Position));
            Pass(1f, target);
        }
    }

    [Fact]
    public void Shell_hits_a_target_that_was_never_drawn()
    {
        AddFigureMesh();
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        const int HurtPoint = (int)ECombatUnitDummyPointSlot.HurtPoint;
        Admin.dataCacheComp.meshDatas[MeshOfTanks].DummyPointDatas = new() { [FirePoint] = new(), [HurtPoint] = new() };
        // The meshes of a figure that was never drawn are still at the origin. Place both armies so far away from there that a shot to the
        // origin would take longer than this test waits.
        var army = AddArmy(Own, Tanks, count: 1, new(1000f, 0f, 0f));
        var target = AddArmy(Foe, Tanks, count: 1, new(1000f, 0f, 10f));
        target._bindedCombatTroop!.isForceHide = true;
        Pass(0.1f, army, target);
        // Drawing the attacker moves its muzzle to the right place. The target is not drawn.
        Figures(army)[0].DrawSelf();
        Fire(army, target, hpLeft: 60);
        Pass(3f, target);
        Assert.Equal(60, Figures(target)[0].UIHp);
    }

    [Fact]
    public void Soldier_remembers_where_a_shot_missed_it_so_that_an_explosion_can_throw_it()
    {
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        // Shots can miss the target by up to 3 metres to either side. They explode, and each explosion throws the soldiers that it kills.
        gun.HitGroundMissWidth = 3f;
        gun.IsFry = true;
        Admin.dataCacheComp.meshDatas[MeshOfSoldiers].DeathFlyProbability = 1f;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 10f));
        var soldier = (InstancedInfantry)Figures(target)[0];

        // The server has not reported a hit, so this shot misses. It raises dirt where it hits the ground. The soldier stores this place in
        // m_shellPos, relative to its own position.
        Figures(army)[0].MainWeapon.Fire(soldier);
        Pass(3f, target);
        Assert.Equal((Hp, Find("Dirt").Position), (soldier.UIHp, soldier.position + soldier.m_shellPos));

        // The next shot kills the soldier.
        ReportHit(army, Gun, Foe, targetHp: 0, isKill: true);
        Figures(army)[0].MainWeapon.Fire(soldier);
        Pass(3f, target);
        Assert.True(soldier.animationSys.CheckIsDeathFly(isFlying: true));
    }

    [Fact]
    public void Projectiles_and_dead_bodies_are_removed_when_the_map_changes()
    {
        gun.BulletType = (int)BaseBullet.BulletType.eParabola;
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Soldiers, count: 1, new(0f, 0f, 10f));
        var soldier = Figures(target)[0];
        Fire(army, target, hpLeft: 60);
        soldier.ChangeStateToDead(EKillType.eNormal);
        Pass(0.1f, target);
        // The shell is still on its way to the target, which is 10 metres away, and the dead body is visible.
        Assert.True(Find("Shell").Position.Length() < 10f && soldier.m_character is not null);
        Admin.OnChangeMap();
        // The pool moves unused objects far away.
        Assert.True(Find("Shell").Position.Length() > 1000f && soldier.m_character is null);
    }

    [Fact]
    public void Bullet_bounces_off_a_hull_unless_it_is_a_heavy_hit()
    {
        gun.BulletType = (int)BaseBullet.BulletType.eStraight;
        // The bullet flies 20 metres per second.
        gun.BulletParams = [20f];
        gun.VehicleBreakFxResId = "Breach";
        gun.BounceProbability = 1f;
        gun.BounceMinDistance = 3f;
        gun.BounceMaxDistance = 3f;
        gun.BounceFxResId = "Sparks";
        gun.BounceBulletResId = "Splinter";
        gun.DicBounceGroundHitDirtFxResId = new() { [AreaUtil.Biome] = "Puff" };
        // The hull of the target is 4 metres long, so its front is 2 metres before its position.
        const float HullFront = 10f - 4f / 2f;
        Admin.dataCacheComp.meshDatas[MeshOfTanks].TankBodySize = [4f, 2f, 2f];
        var army = AddArmy(Own, Tanks, count: 1);
        var target = AddArmy(Foe, Tanks, count: 1, new(0f, 0f, 10f));
        Pass(0.1f, target);

        // The bullet is on its way after 0.2 seconds. After 0.5 seconds, it has hit the hull, and the deflected bullet flies back.
        Fire(army, target, hpLeft: 60);
        Pass(0.2f, target);
        Assert.InRange(Find("Shell").Position.Z, 3f, 6f);
        Pass(0.3f, target);
        Assert.Equal((60, HullFront, Vector3.One), (Figures(target)[0].UIHp, Find("Sparks").Position.Z, Find("Sparks").LocalScale));
        Assert.True(Find("Sparks").Forward.Z < 0f && Find("Splinter").Position.Z < HullFront);

        // The deflected bullet hits the ground in front of the hull.
        Pass(1f, target);
        Assert.True(Find("Puff").Position is { Y: 0f, Z: < HullFront });

        // The server marks some hits as heavy (isBreakDown). Such a bullet does not bounce off, and has an effect of its own on the hull.
        Fire(army, target, hpLeft: 20, isBreakDown: true);
        Pass(0.5f, target);
        Assert.Equal(HullFront, Find("Breach").Position.Z);
    }

    [Fact]
    public void Each_flight_of_a_projectile_has_its_own_trail()
    {
        new GameObject("camera").Add<Camera>().IsMain = true;
        new GameObject("ribbons").Add<BulletTrailManager>();
        var trail = new GameObject("shell").Add<BulletTrail>(static trail =>
        {
            trail.colorOverTime = new() { Colors = [new(Color.Red, 0f), new(Color.Green, 1f)] };
            trail.uvSpeed = 1f;
        });
        for (var flight = 1f; flight <= 2f; flight++)
        {
            // Each flight has its own x coordinate. The projectile flies along the z axis, and each of the 4 frames adds a point to the
            // trail.
            trail.Transform.Position = new(flight, 0f, 0f);
            trail.Begin(flightTime: 1f);
            for (var i = 1; i <= 4; i++)
            {
                trail.Transform.Position = new(flight, 0f, i);
                GameLoop.Step(0.1f);
            }
            // The trail is a ribbon with two vertices for each point, both at the same position. The shader moves each vertex sideways, at
            // a right angle to its normal and as far as the normal is long. One normal points forwards and the other one backwards, so the
            // vertices move to opposite edges.
            var halfWidth = trail.width;
            var ribbon = Scenes.FindObject("trailObj")!.Get<MeshRenderer>()!.Mesh!;
            Assert.Equal([1f, 1f, 2f, 2f, 3f, 3f, 4f, 4f], ribbon.Positions.Span.ToArray().Select(point => point.Z));
            Assert.All(ribbon.Positions.Span.ToArray(), point => Assert.Equal(flight, point.X));
            float[] normalsOfPoint = [halfWidth, -halfWidth];
            var normals = ribbon.Normals.Span.ToArray().Select(static normal => normal.Z);
            Assert.Equal([.. normalsOfPoint, .. normalsOfPoint, .. normalsOfPoint, .. normalsOfPoint], normals);
            // The colour changes with the age of the trail, from red to green. The texture has moved for 4 frames of 0.1 seconds.
            Assert.InRange(ribbon.Colors.Span[0].G, 0.1f, 0.9f);
            Assert.Equal(0.4f, ribbon.Uv0.Span[0].X, 0.01f);
            // The first two triangles connect the vertices of the first two points.
            Assert.Equal([0, 1, 2, 3], ribbon.GetIndices()[..6].ToArray().Distinct().Order());

            trail.SetActive(false);
            GameLoop.Step(0.1f);
            Assert.Equal(0, ribbon.Positions.Span.Length);
        }
    }

    /// <summary>Returns the transform of an effect that is shown.</summary>
    static Transform Find(string effect) => Scenes.FindObject($"{effect}(Clone)")!.Transform;

    /// <summary>Reports a hit and fires the main weapon at once.</summary>
    /// <param name="hpLeft">Hit points that the target has left.</param>
    /// <param name="isBreakDown">True for a heavy hit, which has an effect of its own and never bounces off.</param>
    static void Fire(BaseUnit army, BaseUnit target, int hpLeft, bool isBreakDown = false)
    {
        ReportHit(army, Gun, target.ownerId, targetArmy: target.uniqueId, targetHp: hpLeft, isBreakDown: isBreakDown);
        Figures(army)[0].MainWeapon.Fire(Figures(target)[0]);
    }
}
