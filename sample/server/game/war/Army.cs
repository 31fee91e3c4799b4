namespace Trelm.Sample.Server.Game;

/// <summary>An army on the map, with its position, its path, and the hit points of its figures.</summary>
sealed class Army(uint id, Side side, string name, ArmyKind kind, int count, int home, Officer officer = Officer.None)
{
    /// <summary>Seconds between two steps of recovery.</summary>
    const float RecoveryPause = 2f;

    /// <summary>Share of its full hit points that a figure regains in each step of recovery.</summary>
    const float RecoveryShare = 0.05f;

    /// <summary>Hit points of each figure, or 0 for a dead one. Messages number the figures from 1, so figure 1 is at index 0.</summary>
    public int[] Hp { get; } = FullHp(count, kind);

    /// <summary>The nodes of the path that the army has not reached yet.</summary>
    readonly Queue<int> way = [];

    /// <summary>Seconds since the army left the last node.</summary>
    float sinceNode;

    /// <summary>Seconds since the last step of recovery.</summary>
    float sinceRecovery;

    public uint Id => id;
    public Side Side => side;
    public Officer Officer => officer;
    public string Name => name;
    public ArmyKind Kind { get; } = kind;
    public int Home { get; } = home;
    public int Node { get; private set; } = home;

    /// <summary>
    /// The direction in which the army looks: from the first of these nodes to the second. Two equal nodes stand for no special direction.
    /// </summary>
    public (int From, int To) Facing { get; private set; } = (home, home);

    /// <summary>True while the army is in firing position. It leaves this position when it marches.</summary>
    public bool IsReady { get; private set; }

    /// <summary>True while the army is on the map, and false while it is destroyed.</summary>
    public bool IsPresent { get; set; } = true;
    public ArmyState State { get; set; }

    /// <summary>The army that this army fights or marches towards to fight it.</summary>
    public Army? Target { get; set; }

    /// <summary>The village that this army has orders to take.</summary>
    public Village? TargetVillage { get; set; }

    /// <summary>
    /// Seconds for which the last order of the player still protects the army from the orders of the <see cref="WarPlan"/>.
    /// </summary>
    public float OrderTimeLeft { get; set; }

    /// <summary>The weapon of each figure.</summary>
    public Gun[] Guns { get; } = [.. Enumerable.Range(0, count).Select(static _ => new Gun())];

    public IEnumerable<int> Way => way;
    public bool IsMoving => way.Count > 0;
    public bool IsAlive => Hp.Any(static hp => hp > 0);
    public bool IsWhole => Hp.All(hp => hp == Kind.Hp);

    /// <summary>Seconds until the army reaches the end of its path.</summary>
    public float TimeLeft => way.Count * StepTime - sinceNode;

    /// <summary>Seconds from one node to the next.</summary>
    float StepTime => 2f * Ground.InnerRadius / Kind.Speed;

    /// <summary>
    /// Gives the army a new path, or halts it when there are no nodes. An army that is already marching keeps its progress towards the next
    /// node.
    /// </summary>
    public void Follow(IEnumerable<int> nodes)
    {
        way.Clear();
        foreach (var node in nodes) way.Enqueue(node);
        if (way.Count == 0) sinceNode = 0f;
        else IsReady = false;
    }

    /// <summary>Turns the army towards its target and puts it into firing position.</summary>
    public void Face(Army target)
    {
        Facing = (Node, target.Node);
        IsReady = true;
    }

    public void Halt() => Follow([]);

    /// <summary>
    /// Moves the army along its path. Returns true when it has reached another node, the only places where an army can halt.
    /// </summary>
    public bool Walk(float seconds)
    {
        if (!IsMoving) return false;
        sinceNode += seconds;
        if (sinceNode < StepTime) return false;
        sinceNode -= StepTime;
        var next = way.Dequeue();
        Facing = (Node, next);
        Node = next;
        return true;
    }

    /// <summary>Returns the army to its home, with all figures at full strength and without orders.</summary>
    public void Restore()
    {
        Array.Fill(Hp, Kind.Hp);
        Node = Home;
        // Two equal nodes stand for no special direction.
        Facing = (Home, Home);
        IsReady = false;
        State = ArmyState.Waiting;
        Target = null;
        TargetVillage = null;
        OrderTimeLeft = 0f;
        IsPresent = true;
        Halt();
    }

    /// <summary>
    /// Heals the figures of an army that is not marching or fighting. Dead figures come back only at home. Returns true when hit points
    /// have changed.
    /// </summary>
    public bool Recover(float seconds)
    {
        var isIdle = State is ArmyState.Waiting or ArmyState.DugIn;
        if (Kind.Arm == Arm.Building || !isIdle || IsWhole) return false;
        sinceRecovery += seconds;
        if (sinceRecovery < RecoveryPause) return false;
        sinceRecovery = 0f;
        for (var i = 0; i < Hp.Length; i++)
        {
            var canRecover = Hp[i] > 0 || Node == Home;
            if (canRecover) Hp[i] = Math.Min(Kind.Hp, Hp[i] + (int)(Kind.Hp * RecoveryShare));
        }
        return true;
    }

    static int[] FullHp(int count, ArmyKind kind)
    {
        var hp = new int[count];
        Array.Fill(hp, kind.Hp);
        return hp;
    }
}
