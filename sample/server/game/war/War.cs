namespace Trelm.Sample.Server.Game;

/// <summary>
/// The war on the island that a player watches and takes part in. Each step moves the armies and lets them fight, and reports what has
/// changed.
/// </summary>
/// <remarks>
/// All random numbers come from the seed, so a war can be repeated. An order that can't be carried out changes nothing and returns the
/// reason.
/// </remarks>
sealed partial class War
{
    /// <summary>
    /// Seconds for which an idle army keeps ignoring the script of the war after an order of the player, for which a destroyed army is
    /// away, and for which a village holds out against attackers.
    /// </summary>
    const float OrderCounts = 30f, ReturnTime = 60f, SiegeTime = 10f;

    /// <summary>
    /// Share of the weapon's range at which an army stops and fires. The rest is a reserve for a target that moves a little.
    /// </summary>
    const float RangeUsed = 0.65f;

    /// <summary>Seconds between two cells of the map that a scout uncovers, and steps around a village that can be seen from it.</summary>
    const float ScoutPause = 0.12f;
    const int Sight = 14;

    /// <summary>Steps from the middle of a village within which an army that comes to take the village is its attacker.</summary>
    const int ThreatSteps = 6;

    /// <summary>Range of an officer's skill in world units, and the hit points that each figure loses or regains by it.</summary>
    const float OfficerRange = 70f;
    const uint StrikeDamage = 160, HealedHp = 120;

    /// <summary>Most steps that an army goes aside to find a free node, and the distance to other armies that makes a node free.</summary>
    const int MostSteps = 5;
    const float Room = 8f;

    readonly Village[] villages;
    readonly Army[] armies;
    /// <summary>The destroyed armies, with the seconds until each of them returns.</summary>
    readonly Dictionary<Army, float> lost = [];
    readonly Fog fog;
    /// <summary>Nodes that a scout is going to uncover.</summary>
    readonly Queue<int> scouted = [];
    readonly Random random;
    float time, sinceCell;
    int scene;
    uint entrenchedUntil;

    public War(Ground ground, uint player, string name, int seed = 1)
    {
        (Ground, random, Own) = (ground, new(seed), new(player, name, Side.Own, 0xE2A93B));
        (villages, armies, fog) = (Theatre.Villages(ground, Own), Theatre.Armies(ground, Own), new(ground));
        foreach (var army in armies.Where(static army => army.Kind.Arm == Arm.Building)) ground.Build(army.Home, 1);
        foreach (var village in villages)
            if (village.Owner == Own || village.Id is Theatre.Oxcombe or Theatre.Stonebury)
                foreach (var node in ground.Around(village.Node, Sight)) fog.Open(node);
    }

    public Ground Ground { get; }
    public Side Own { get; }

    /// <summary>Receives a message about each change in the war; null while no client watches.</summary>
    public Action<Message>? Watcher { get; set; }

    public Army? ArmyOf(uint id) => Array.Find(armies, army => army.Id == id && army.IsPresent);
    public Village? VillageOf(uint id) => id - 1 < villages.Length ? villages[id - 1] : null;

    public void Step(float seconds)
    {
        Lead(seconds);
        foreach (var army in armies.Where(static army => army.IsPresent)) Step(army, seconds);
        foreach (var village in villages.Where(static village => village.Attacker is not null)) Besiege(village, seconds);
        Bury(seconds);
        Uncover(seconds);
    }

    /// <summary>
    /// Takes the same number of hit points from all figures of an army. The numbers of the figures that die are added to the list.
    /// </summary>
    internal static void Hurt(Army army, uint damage, List<uint> deaths)
    {
        for (var i = 0; i < army.Hp.Length; i++)
        {
            if (army.Hp[i] == 0) continue;
            army.Hp[i] = Math.Max(0, army.Hp[i] - (int)damage);
            if (army.Hp[i] == 0) deaths.Add((uint)i + 1);
        }
    }

    Army? Near(Army army, Func<Army, bool> fits) => armies.Where(other => other != army && other.IsPresent && fits(other))
        .Where(other => Ground.Distance(army.Node, other.Node) < OfficerRange).MinBy(static other => other.Hp.Sum());

    void Lead(float seconds)
    {
        time += seconds;
        for (; scene < Play.Scenes.Length && Play.Scenes[scene].Time <= time; scene++) Play.Scenes[scene].Order(this);
        if (time >= Play.Length) (time, scene) = (0f, 0);
    }

    void Step(Army army, float seconds)
    {
        if (!army.IsPresent) return;
        if (army.State is ArmyState.Waiting or ArmyState.DugIn) army.Ordered -= seconds;
        if (army.Walk(seconds)) Arrive(army);
        if (army.Prize is { Attacker: null } village && IsThreatening(army, village)) ChooseAttacker(village);
        if (army.Target is { IsPresent: false }) Rest(army);
        if (army.Target is { } target && !army.IsMoving)
        {
            if (Ground.Distance(army.Node, target.Node) <= army.Kind.Weapon.Range)
            {
                Answer(target, army);
                Fire.Step(army, target, seconds, random, Say);
            }
            // Do not pursue an army that retreats.
            else if (target.State == ArmyState.Retreating) Rest(army);
            else Approach(army);
            if (!target.IsAlive) Lose(target);
        }
        else if (army.Target is null && !army.IsMoving && army.Kind.Arm is Arm.Infantry or Arm.Armour && FindFoe(army) is { } near) Fight(army, near);
        var isAtPeace = army.Target is null && !Array.Exists(armies, other => other.Target == army && !other.IsMoving);
        if (isAtPeace && army.Recover(seconds)) Say(new Message(MessageKind.Health).Add(army.Id).Add([.. army.Hp.Select(static hp => (uint)hp)]));
    }

    /// <summary>
    /// Called when an army has reached a node. The army stops to fight if its target or another enemy is near. At the end of its path it
    /// looks for a new path to its target, or rests.
    /// </summary>
    void Arrive(Army army)
    {
        if (army.State == ArmyState.Marching && army.Target is { } target)
        {
            // An army at the end of its path may have gone aside to make room for others, so it can use the full range.
            if (Ground.Distance(army.Node, target.Node) <= army.Kind.Weapon.Range * (army.IsMoving ? RangeUsed : 1f)) Fight(army, target);
            else if (!army.IsMoving) Approach(army);
        }
        else if (army.State == ArmyState.Marching && FindFoe(army) is { } foe) Fight(army, foe);
        else if (!army.IsMoving)
        {
            // The retreat has ended, so the armies that fired at this one give up.
            if (army.State == ArmyState.Retreating)
                foreach (var other in armies.Where(other => other.Target == army && !other.IsMoving)) Rest(other);
            Rest(army);
        }
    }

    /// <summary>
    /// Returns an enemy army that is near enough to fight, or null. For an army that follows an order of the player it is always null, so
    /// that nothing distracts the army.
    /// </summary>
    Army? FindFoe(Army army) => army.Ordered > 0f ? null : Array.Find(armies, other =>
        other.IsPresent && other.Kind.Arm != Arm.Building && army.Side.IsFoe(other.Side) && Ground.Distance(army.Node, other.Node) <= army.Kind.Weapon.Range * RangeUsed);

    /// <summary>Makes an army fight back when it is attacked, unless it is fighting already or marching to another place.</summary>
    void Answer(Army army, Army attacker)
    {
        var isReady = army.IsMoving ? army.Target == attacker : army.Target is null;
        if (isReady && army.Kind.Arm != Arm.Building && Ground.Distance(army.Node, attacker.Node) <= army.Kind.Weapon.Range) Fight(army, attacker);
    }

    void Fight(Army army, Army target)
    {
        army.Target = target;
        if (MakeRoom(army)) return;
        army.Halt();
        if (army.State != ArmyState.DugIn) army.State = ArmyState.Fighting;
        Fire.Begin(army);
        army.Face(target);
        TellFight(army, target);
    }

    void Approach(Army army)
    {
        var target = army.Target!;
        if (Ground.Distance(army.Node, target.Node) <= army.Kind.Weapon.Range * RangeUsed) Fight(army, target);
        else if (FindWay(army, target.Node) is { Count: > 0 } way) Go(army, way, ArmyState.Marching);
        else Rest(army);
    }

    Refusal Send(Army army, int node, ArmyState state)
    {
        if (FindWay(army, node) is not { } way) return Refusal.NoWay;
        Free(army);
        if (way.Count == 0) Rest(army);
        else Go(army, way, state);
        return Refusal.None;
    }

    /// <summary>
    /// Finds a path that goes around other armies where it can. Enemies are avoided only when the army follows an order of the player,
    /// because otherwise it fights them.
    /// </summary>
    List<int>? FindWay(Army army, int to) => Ground.FindWay(army.Node, to, [.. armies
        .Where(other => other != army && other.IsPresent && !other.IsMoving && (army.Ordered > 0f || !army.Side.IsFoe(other.Side))).SelectMany(other => Ground.Around(other.Node, 1))]);

    void Go(Army army, List<int> way, ArmyState state)
    {
        army.State = state;
        army.Follow(way);
        TellWay(army);
    }

    /// <summary>Ends the march and the fight of an army. If it has orders to take a village, it continues its way there.</summary>
    void Rest(Army army)
    {
        army.Halt();
        (army.Target, army.State) = (null, army.State == ArmyState.DugIn ? ArmyState.DugIn : ArmyState.Waiting);
        if (army.Prize is { } village && !IsAt(army.Node, village) && FindWay(army, village.Node) is { Count: > 0 } way) Go(army, way, ArmyState.Marching);
        else if (!MakeRoom(army)) Say(new Message(MessageKind.Halts).Add(army.Id).Add((uint)army.Node).Add((uint)army.State));
    }

    /// <summary>
    /// Sends an army away from a node where it has no room, such as a bridge, the bank of a river, or the place of another army. From the
    /// new node it can still reach its target or its village. Returns false if the army stays where it is.
    /// </summary>
    bool MakeRoom(Army army)
    {
        if (army.Kind.Arm == Arm.Building || army.State == ArmyState.DugIn || IsFree(army, army.Node)) return false;
        // The army may already be on its way to such a node.
        var isOnItsWay = army.State == ArmyState.Marching;
        if (isOnItsWay && army.Way.Where(Ground.HasRoom).Take(1).Any(IsGood)) return true;
        foreach (var node in Ground.Around(army.Node, MostSteps))
        {
            if (!IsGood(node) || FindWay(army, node) is not { } way) continue;
            if (!isOnItsWay || army.Way.LastOrDefault() != node) Go(army, way, ArmyState.Marching);
            return true;
        }
        return isOnItsWay && army.IsMoving;

        bool IsGood(int node) => IsFree(army, node) && (army.Target is not { } target || Ground.Distance(node, target.Node) <= army.Kind.Weapon.Range)
            && (army.Prize is not { } village || !IsAt(army.Node, village) || IsAt(node, village))
            && !Array.Exists(armies, other => other.IsPresent && army.Side.IsFoe(other.Side) && Ground.Distance(node, other.Node) < Room);
    }

    /// <summary>
    /// Returns the free node nearest to the given one. Of several equally near nodes, the one nearest to the army is chosen.
    /// </summary>
    int FindRoom(Army army, int node) => Ground.Around(node, 2 * Ground.VillageRadius).Where(near => IsFree(army, near))
        .DefaultIfEmpty(node).MinBy(near => (Ground.Steps(near, node), Ground.Distance(near, army.Node)));

    /// <summary>True when the army has room at the node, and no other army stands or is at home there.</summary>
    bool IsFree(Army army, int node)
    {
        if (!Ground.HasRoom(node)) return false;
        return node == army.Home || !Array.Exists(armies, other => other != army && other.Kind.Arm != Arm.Building
            && (Ground.Distance(node, other.Home) < Room || other.IsPresent && !other.IsMoving && Ground.Distance(node, other.Node) < Room));
    }

    /// <summary>Makes an army give up its target and the village that it attacks.</summary>
    void Free(Army army)
    {
        (army.Target, army.Prize, army.State) = (null, null, ArmyState.Waiting);
        foreach (var village in villages.Where(village => village.Attacker == army)) ChooseAttacker(village);
    }

    void Besiege(Village village, float seconds)
    {
        var side = village.Attacker!.Side;
        var attackers = Array.FindAll(armies, army => army.Prize == village && army.Side == side);
        // The siege goes on only while one of the attackers stands at the village and is not fighting another army.
        if (!Array.Exists(attackers, army => army.Target is null && IsAt(army.Node, village)) || (village.Siege += seconds) < SiegeTime) return;
        foreach (var army in attackers) army.Prize = null;
        ChooseAttacker(village);
        Take(village, side);
    }

    /// <summary>Makes an army that threatens the village its attacker, or ends the attack if there is none.</summary>
    void ChooseAttacker(Village village)
    {
        village.Attacker = Array.Find(armies, army => army.Prize == village && IsThreatening(army, village));
        village.Siege = 0f;
        TellAttack(village);
    }

    /// <summary>True when the army is so near that a player who looks at the village sees it come.</summary>
    bool IsThreatening(Army army, Village village) => Ground.Steps(army.Node, village.Node) <= ThreatSteps;

    /// <summary>True when the node is at the village, or one step away from its houses, where paths to the village end.</summary>
    bool IsAt(int node, Village village) => Ground.Steps(node, village.Node) <= Ground.VillageRadius + 1;

    void Appear(Army army)
    {
        army.Restore();
        Describe(army);
    }

    void Lose(Army army)
    {
        Free(army);
        army.IsPresent = false;
        lost[army] = ReturnTime;
        Say(new Message(MessageKind.Gone).Add(army.Id));
    }

    void Bury(float seconds)
    {
        foreach (var (army, left) in lost.ToArray())
        {
            if ((lost[army] = left - seconds) > 0f) continue;
            lost.Remove(army);
            Appear(army);
        }
    }

    void Uncover(float seconds)
    {
        for (sinceCell += seconds; sinceCell >= ScoutPause; sinceCell -= ScoutPause)
        {
            if (!scouted.TryPeek(out var first))
            {
                sinceCell = 0f;
                return;
            }
            var cell = fog.CellOf(first);
            for (var left = scouted.Count; left > 0; left--)
            {
                var node = scouted.Dequeue();
                if (fog.CellOf(node) == cell) fog.Open(node);
                else scouted.Enqueue(node);
            }
            Say(fog.Tell(cell));
        }
    }
}
