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
    /// <summary>Seconds for which an idle army ignores the war plan (<see cref="WarPlan"/>) after an order of the player.</summary>
    const float OrderPriorityTime = 30f;

    /// <summary>Seconds until a destroyed army returns.</summary>
    const float ReturnTime = 60f;

    /// <summary>Seconds for which attackers have to hold their place at a village to take it.</summary>
    const float SiegeTime = 10f;

    /// <summary>
    /// Share of the weapon's range at which an army stops and fires. The rest is a reserve for a target that moves a little.
    /// </summary>
    const float RangeUsed = 0.65f;

    /// <summary>Seconds between two cells of the map that a scout uncovers.</summary>
    const float ScoutPause = 0.12f;

    /// <summary>Steps around a village that can be seen from it.</summary>
    const int Sight = 14;

    /// <summary>
    /// Greatest number of steps from the middle of a village at which an army counts as its attacker, if it has orders to take the village.
    /// </summary>
    const int ThreatSteps = 6;

    /// <summary>Range of an officer's skill, in world units.</summary>
    const float OfficerRange = 70f;

    /// <summary>Hit points that an officer's strike takes from each figure.</summary>
    const uint StrikeDamage = 160;

    /// <summary>Hit points that an officer gives back to each figure.</summary>
    const uint HealedHp = 120;

    /// <summary>The largest number of steps that an army goes aside to find a free node.</summary>
    const int MostStepsAside = 5;

    /// <summary>Least distance between two armies that have halted, in world units.</summary>
    const float LeastDistance = 8f;

    readonly Village[] villages;
    readonly Army[] armies;
    readonly Fog fog;
    readonly Random random;

    /// <summary>The destroyed armies, with the seconds until each of them returns.</summary>
    readonly Dictionary<Army, float> destroyedArmies = [];

    /// <summary>Nodes that a scout is going to uncover.</summary>
    readonly Queue<int> scouted = [];

    /// <summary>Seconds since the war plan has started.</summary>
    float planTime;

    /// <summary>Index of the next order in the war plan.</summary>
    int nextOrder;

    /// <summary>Seconds since a scout has uncovered the last cell.</summary>
    float sinceCell;

    /// <summary>Unix time in seconds until which the client shows the trenches at the front.</summary>
    uint entrenchedUntil;

    /// <summary>Prepares a war on the land. At the start, the player knows the land around some of the villages.</summary>
    /// <param name="player">Id of the player, which is also the id of the player's side.</param>
    public War(Ground ground, uint player, string name, int seed = 1)
    {
        Ground = ground;
        random = new(seed);
        Own = new(player, name, Side.Own, 0xE2A93B);
        villages = Theatre.Villages(ground, Own);
        armies = Theatre.Armies(ground, Own);
        fog = new(ground);
        // A building covers its node and the six around it with houses, so that armies do not halt there.
        foreach (var army in armies.Where(static army => army.Kind.Arm == Arm.Building)) ground.Build(army.Home, 1);
        foreach (var village in villages)
        {
            var isKnown = village.Owner == Own || village.Id is Theatre.Oxcombe or Theatre.Stonebury;
            if (!isKnown) continue;
            foreach (var node in ground.Around(village.Node, Sight)) fog.Open(node);
        }
    }

    public Ground Ground { get; }
    public Side Own { get; }

    /// <summary>Receives a message about each change in the war; null while no client watches.</summary>
    public Action<Message>? Watcher { get; set; }

    public Army? ArmyOf(uint id) => Array.Find(armies, army => army.Id == id && army.IsPresent);
    public Village? VillageOf(uint id) => id - 1 < villages.Length ? villages[id - 1] : null;

    /// <summary>Lets the given time pass for all armies and villages.</summary>
    public void Step(float seconds)
    {
        FollowPlan(seconds);
        foreach (var army in armies.Where(static army => army.IsPresent)) Step(army, seconds);
        foreach (var village in villages.Where(static village => village.Attacker is not null)) Besiege(village, seconds);
        ReturnDestroyedArmies(seconds);
        Uncover(seconds);
    }

    /// <summary>
    /// Takes the same number of hit points from all figures of an army. The numbers of the figures that die are added to the list.
    /// </summary>
    internal static void DamageAll(Army army, uint damage, List<uint> deaths)
    {
        for (var i = 0; i < army.Hp.Length; i++)
        {
            if (army.Hp[i] == 0) continue;
            army.Hp[i] = Math.Max(0, army.Hp[i] - (int)damage);
            // The numbers of figures begin with 1.
            if (army.Hp[i] == 0) deaths.Add((uint)i + 1);
        }
    }

    /// <summary>Finds a target for the skill of an army's officer: the weakest other army in range that meets a condition.</summary>
    Army? FindWeakestNearby(Army army, Func<Army, bool> condition) => armies
        .Where(other => other != army && other.IsPresent && condition(other))
        .Where(other => Ground.Distance(army.Node, other.Node) < OfficerRange)
        .MinBy(static other => other.Hp.Sum());

    /// <summary>Gives the orders of the war plan whose time has come, and starts the plan again at its end.</summary>
    void FollowPlan(float seconds)
    {
        planTime += seconds;
        for (; nextOrder < WarPlan.Orders.Length && WarPlan.Orders[nextOrder].Time <= planTime; nextOrder++)
            WarPlan.Orders[nextOrder].Give(this);
        if (planTime < WarPlan.Length) return;
        planTime = 0f;
        nextOrder = 0;
    }

    /// <summary>Moves an army, and lets it fight, look for enemies or recover.</summary>
    void Step(Army army, float seconds)
    {
        if (!army.IsPresent) return;
        // After an order of the player, the war plan leaves the army alone until this time is over. The time only passes while the army is
        // idle, so the plan never interrupts the order.
        if (army.State is ArmyState.Waiting or ArmyState.DugIn) army.OrderTimeLeft -= seconds;
        if (army.Walk(seconds)) Arrive(army);
        if (army.TargetVillage is { Attacker: null } village && IsThreatening(army, village)) ChooseAttacker(village);
        if (army.Target is { IsPresent: false }) Rest(army);
        if (!army.IsMoving)
        {
            // Guns that have halted wait until they are given a target or are attacked.
            var looksForEnemies = army.Kind.Arm is Arm.Infantry or Arm.Armour;
            if (army.Target is { } target) Engage(army, target, seconds);
            else if (looksForEnemies && FindFoe(army) is { } foe) Fight(army, foe);
        }
        var isAtPeace = army.Target is null && !Array.Exists(armies, other => other.Target == army && !other.IsMoving);
        if (isAtPeace && army.Recover(seconds)) TellHealth(army);
    }

    /// <summary>Makes an army that stands still fire at its target. If the target is out of range, the army follows it instead.</summary>
    void Engage(Army army, Army target, float seconds)
    {
        if (IsInRange(army, target))
        {
            FightBack(target, army);
            Fire.Step(army, target, seconds, random, Say);
        }
        // Do not pursue an army that retreats.
        else if (target.State == ArmyState.Retreating) Rest(army);
        else Approach(army);
        if (!target.IsAlive) RemoveDestroyed(target);
    }

    /// <summary>Returns true when the weapons of an army reach its target.</summary>
    /// <param name="share">The share of the range that is used, from 0 to 1.</param>
    bool IsInRange(Army army, Army target, float share = 1f) =>
        Ground.Distance(army.Node, target.Node) <= army.Kind.Weapon.Range * share;

    /// <summary>
    /// Decides what an army does at a node that it has reached. It stops to fight if its target or another enemy is near. At the end of its
    /// path it looks for a new path to its target, or rests.
    /// </summary>
    void Arrive(Army army)
    {
        // At the end of its path, an army still has the state Marching, but IsMoving is false.
        var isMarching = army.State == ArmyState.Marching;
        if (isMarching && army.Target is { } target)
        {
            // An army that is still moving goes nearer to its target than its range demands, as a reserve for a target that moves. At the
            // end of its path it cannot get nearer, because others may stand in the way, so the full range counts there.
            var rangeShare = army.IsMoving ? RangeUsed : 1f;
            if (IsInRange(army, target, rangeShare)) Fight(army, target);
            else if (!army.IsMoving) Approach(army);
        }
        else if (isMarching && FindFoe(army) is { } foe) Fight(army, foe);
        else if (!army.IsMoving)
        {
            // Armies do not pursue one that retreats (see Engage). When the retreat ends, those that still have this army as their target
            // would follow it, so end their fight. Armies that are already marching towards it continue.
            if (army.State == ArmyState.Retreating)
                foreach (var other in armies.Where(other => other.Target == army && !other.IsMoving)) Rest(other);
            Rest(army);
        }
    }

    /// <summary>
    /// Returns an enemy army that is near enough to fight, or null. For an army that follows an order of the player it is always null, so
    /// that nothing distracts the army.
    /// </summary>
    Army? FindFoe(Army army) => army.OrderTimeLeft > 0f ? null : Array.Find(armies, other =>
        other.IsPresent && other.Kind.Arm != Arm.Building && army.Side.IsFoe(other.Side) && IsInRange(army, other, RangeUsed));

    /// <summary>Makes an army fight back when it is attacked, unless it is fighting already or marching to another place.</summary>
    void FightBack(Army army, Army attacker)
    {
        if (army.Kind.Arm == Arm.Building) return;
        // An army that marches only stops for the enemy that it is going to fight anyway.
        var isFreeToFight = army.IsMoving ? army.Target == attacker : army.Target is null;
        if (isFreeToFight && IsInRange(army, attacker)) Fight(army, attacker);
    }

    /// <summary>
    /// Starts a fight. If the army has no room at its node, it goes to another one first, and starts the fight when it arrives there.
    /// </summary>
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

    /// <summary>Sends an army towards its target, or starts the fight if the target is near enough.</summary>
    void Approach(Army army)
    {
        var target = army.Target!;
        if (IsInRange(army, target, RangeUsed)) Fight(army, target);
        else if (FindWay(army, target.Node) is { Count: > 0 } way) Go(army, way, ArmyState.Marching);
        else Rest(army);
    }

    /// <summary>
    /// Cancels the army's earlier orders and sends it to a node. If no path leads there, changes nothing and returns this reason.
    /// </summary>
    Refusal Send(Army army, int node, ArmyState state)
    {
        if (FindWay(army, node) is not { } way) return Refusal.NoWay;
        ClearOrders(army);
        if (way.Count == 0) Rest(army);
        else Go(army, way, state);
        return Refusal.None;
    }

    /// <summary>
    /// Finds a path that goes around other armies where it can. Enemies are avoided only when the army follows an order of the player,
    /// because otherwise it fights them.
    /// </summary>
    List<int>? FindWay(Army army, int to)
    {
        var standing = armies.Where(other => other != army && other.IsPresent && !other.IsMoving);
        var avoided = standing.Where(other => army.OrderTimeLeft > 0f || !army.Side.IsFoe(other.Side));
        return Ground.FindWay(army.Node, to, [.. avoided.SelectMany(other => Ground.Around(other.Node, 1))]);
    }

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
        army.Target = null;
        if (army.State != ArmyState.DugIn) army.State = ArmyState.Waiting;
        var wayToVillage = army.TargetVillage is { } village && !IsAt(army.Node, village) ? FindWay(army, village.Node) : null;
        if (wayToVillage is { Count: > 0 }) Go(army, wayToVillage, ArmyState.Marching);
        // If there is no room for the army at its node, it moves aside. Otherwise it halts here, so tell the client.
        else if (!MakeRoom(army)) TellHalt(army);
    }

    /// <summary>
    /// Sends an army away from a node where it has no room, such as a bridge, the bank of a river, or the place of another army. From the
    /// new node it can still reach its target or its village. Returns false if the army stays where it is.
    /// </summary>
    bool MakeRoom(Army army)
    {
        if (army.Kind.Arm == Arm.Building || army.State == ArmyState.DugIn || IsFree(army, army.Node)) return false;
        // If the first node with room on its path is suitable, a marching army simply continues.
        var isMarching = army.State == ArmyState.Marching;
        if (isMarching && army.Way.Where(Ground.HasRoom).Take(1).Any(IsSuitable)) return true;
        foreach (var node in Ground.Around(army.Node, MostStepsAside))
        {
            if (!IsSuitable(node) || FindWay(army, node) is not { } way) continue;
            if (!isMarching || army.Way.LastOrDefault() != node) Go(army, way, ArmyState.Marching);
            return true;
        }
        // No node nearby is suitable, so an army that is still on its way continues, and any other army stays. At the end of its path, an
        // army can still have the state Marching, so check whether it is moving, too.
        return isMarching && army.IsMoving;

        // Returns true for a free node that is not directly beside an enemy. The target must be in range from there, and an army that is at
        // the village which it attacks must not leave the village.
        bool IsSuitable(int node)
        {
            if (!IsFree(army, node)) return false;
            if (army.Target is { } target && Ground.Distance(node, target.Node) > army.Kind.Weapon.Range) return false;
            if (army.TargetVillage is { } village && IsAt(army.Node, village) && !IsAt(node, village)) return false;
            return !Array.Exists(armies, other =>
                other.IsPresent && army.Side.IsFoe(other.Side) && Ground.Distance(node, other.Node) < LeastDistance);
        }
    }

    /// <summary>
    /// Returns the free node nearest to the given one. Of several equally near nodes, the one nearest to the army is chosen.
    /// </summary>
    int FindRoom(Army army, int node) => Ground.Around(node, 2 * Ground.VillageRadius)
        .Where(near => IsFree(army, near))
        .DefaultIfEmpty(node)
        .MinBy(near => (Ground.Steps(near, node), Ground.Distance(near, army.Node)));

    /// <summary>
    /// Returns true when the army can halt at the node. The land must have room for an army, and no other army may stand or be at home
    /// there.
    /// </summary>
    bool IsFree(Army army, int node)
    {
        if (!Ground.HasRoom(node)) return false;
        // Other armies keep away from the home of this one (see Occupies), so it is free.
        return node == army.Home || !Array.Exists(armies, other => other != army && Occupies(other, node));
    }

    /// <summary>
    /// Returns true when an army stands at the node, or is at home there. Buildings do not count, because armies cannot halt among their
    /// houses anyway: <see cref="Ground.HasRoom"/> returns false there.
    /// </summary>
    bool Occupies(Army army, int node)
    {
        if (army.Kind.Arm == Arm.Building) return false;
        if (Ground.Distance(node, army.Home) < LeastDistance) return true;
        return army.IsPresent && !army.IsMoving && Ground.Distance(node, army.Node) < LeastDistance;
    }

    /// <summary>Makes an army give up its target and the village that it attacks.</summary>
    void ClearOrders(Army army)
    {
        army.Target = null;
        army.TargetVillage = null;
        army.State = ArmyState.Waiting;
        foreach (var village in villages.Where(village => village.Attacker == army)) ChooseAttacker(village);
    }

    /// <summary>Continues the attack on a village. The village falls when the attackers have held their place long enough.</summary>
    void Besiege(Village village, float seconds)
    {
        var side = village.Attacker!.Side;
        var attackers = Array.FindAll(armies, army => army.TargetVillage == village && army.Side == side);
        // The siege goes on only while one of the attackers stands at the village and is not fighting another army.
        if (!Array.Exists(attackers, army => army.Target is null && IsAt(army.Node, village))) return;
        village.Siege += seconds;
        if (village.Siege < SiegeTime) return;
        foreach (var army in attackers) army.TargetVillage = null;
        // These armies no longer aim at the village, so this ends the attack, unless an army of another side is coming, too.
        ChooseAttacker(village);
        SetOwner(village, side);
    }

    /// <summary>Chooses an army that threatens the village as its attacker. If there is none, the attack ends.</summary>
    void ChooseAttacker(Village village)
    {
        village.Attacker = Array.Find(armies, army => army.TargetVillage == village && IsThreatening(army, village));
        village.Siege = 0f;
        TellAttack(village);
    }

    /// <summary>Returns true when the army is so near that a player who looks at the village sees it come.</summary>
    bool IsThreatening(Army army, Village village) => Ground.Steps(army.Node, village.Node) <= ThreatSteps;

    /// <summary>Returns true when the node is at the village, or one step away from its houses, where paths to the village end.</summary>
    bool IsAt(int node, Village village) => Ground.Steps(node, village.Node) <= Ground.VillageRadius + 1;

    /// <summary>Puts a destroyed army back on the map, at its home.</summary>
    void Appear(Army army)
    {
        army.Restore();
        Describe(army);
    }

    /// <summary>Removes a destroyed army from the map until its return.</summary>
    void RemoveDestroyed(Army army)
    {
        ClearOrders(army);
        army.IsPresent = false;
        destroyedArmies[army] = ReturnTime;
        Say(new Message(MessageKind.Gone).Add(army.Id));
    }

    /// <summary>Puts destroyed armies back on the map when their time has come.</summary>
    void ReturnDestroyedArmies(float seconds)
    {
        foreach (var (army, timeLeft) in destroyedArmies.ToArray())
        {
            destroyedArmies[army] = timeLeft - seconds;
            if (destroyedArmies[army] > 0f) continue;
            destroyedArmies.Remove(army);
            Appear(army);
        }
    }

    /// <summary>Uncovers the nodes that a scout has seen, one cell of the map after another.</summary>
    void Uncover(float seconds)
    {
        for (sinceCell += seconds; sinceCell >= ScoutPause; sinceCell -= ScoutPause)
        {
            if (!scouted.TryPeek(out var first))
            {
                sinceCell = 0f;
                return;
            }
            // This takes all nodes in the same cell out of the queue, including the first one.
            UncoverCell(fog.CellOf(first));
        }
    }

    /// <summary>
    /// Uncovers the scouted nodes in one cell of the fog. The scouted nodes in other cells stay in the queue, and are uncovered later.
    /// </summary>
    void UncoverCell(int cell)
    {
        for (var left = scouted.Count; left > 0; left--)
        {
            var node = scouted.Dequeue();
            if (fog.CellOf(node) == cell) fog.Open(node);
            else scouted.Enqueue(node);
        }
        Say(fog.Tell(cell));
    }
}
