namespace Trelm.Sample.Server.Game;

/// <summary>An army on the map, with its position, its path, and the hit points of its figures.</summary>
sealed class Army(uint id, Side side, string name, ArmyKind kind, int count, int home, Officer officer = Officer.None)
{
    /// <summary>Seconds between two steps of recovery, and the share of its full hit points that a figure regains in each step.</summary>
    const float RecoveryPause = 2f, RecoveryPart = 0.05f;

    /// <summary>Hit points of each figure, or 0 for a dead one. Messages number the figures from 1, so figure 1 is at index 0.</summary>
    public int[] Hp { get; } = Full(count, kind);

    /// <summary>The nodes of the path that the army has not reached yet.</summary>
    readonly Queue<int> way = [];

    /// <summary>Seconds since the army left the last node, and seconds since its last step of recovery.</summary>
    float walked, rested;

    public uint Id => id;
    public Side Side => side;
    public Officer Officer => officer;
    public string Name => name;
    public ArmyKind Kind { get; } = kind;
    public int Home { get; } = home;
    public int Node { get; private set; } = home;

    /// <summary>The direction in which the army looks: from the first of these nodes to the second.</summary>
    public (int From, int To) View { get; private set; } = (home, home);

    /// <summary>True while the army is in firing position. It leaves this position when it marches.</summary>
    public bool IsReady { get; private set; }

    /// <summary>True while the army is on the map, and false while it is destroyed.</summary>
    public bool IsPresent { get; set; } = true;
    public ArmyState State { get; set; }

    /// <summary>The army that this army fights or marches towards to fight it.</summary>
    public Army? Target { get; set; }

    /// <summary>The village that this army has orders to take.</summary>
    public Village? Prize { get; set; }

    /// <summary>
    /// Seconds for which the last order of the player still protects the army from the scripted orders of <see cref="Play"/>.
    /// </summary>
    public float Ordered { get; set; }

    /// <summary>The weapon of each figure.</summary>
    public Gun[] Guns { get; } = [.. Enumerable.Range(0, count).Select(static _ => new Gun())];

    public IEnumerable<int> Way => way;
    public bool IsMoving => way.Count > 0;
    public bool IsAlive => Hp.Any(static hp => hp > 0);
    public bool IsWhole => Hp.All(hp => hp == Kind.Hp);

    /// <summary>Seconds until the army reaches the end of its path.</summary>
    public float TimeLeft => way.Count * StepTime - walked;

    float StepTime => 2f * Ground.InnerRadius / Kind.Speed;

    public void Follow(IEnumerable<int> nodes)
    {
        way.Clear();
        foreach (var node in nodes) way.Enqueue(node);
        if (way.Count == 0) walked = 0f;
        else IsReady = false;
    }

    /// <summary>Turns the army towards its target and puts it into firing position.</summary>
    public void Face(Army target) => (View, IsReady) = ((Node, target.Node), true);

    public void Halt() => Follow([]);

    /// <summary>
    /// Moves the army along its path. Returns true when it has reached another node, the only places where an army can halt.
    /// </summary>
    public bool Walk(float seconds)
    {
        if (!IsMoving) return false;
        walked += seconds;
        if (walked < StepTime) return false;
        walked -= StepTime;
        View = (Node, way.Peek());
        Node = way.Dequeue();
        return true;
    }

    /// <summary>Returns the army to its home, with all figures at full strength and without orders.</summary>
    public void Restore()
    {
        Full(Hp.Length, Kind).CopyTo(Hp, 0);
        (Node, View, IsReady, State, Target, Prize, Ordered, IsPresent) = (Home, (Home, Home), false, ArmyState.Waiting, null, null, 0f, true);
        Halt();
    }

    /// <summary>
    /// Heals the figures of an army that is not marching or fighting. Dead figures come back only at home. Returns true when hit points
    /// have changed.
    /// </summary>
    public bool Recover(float seconds)
    {
        if (Kind.Arm == Arm.Building || State is not (ArmyState.Waiting or ArmyState.DugIn) || IsWhole || (rested += seconds) < RecoveryPause) return false;
        rested = 0f;
        for (var i = 0; i < Hp.Length; i++)
            if (Hp[i] > 0 || Node == Home) Hp[i] = Math.Min(Kind.Hp, Hp[i] + (int)(Kind.Hp * RecoveryPart));
        return true;
    }

    static int[] Full(int count, ArmyKind kind)
    {
        var hp = new int[count];
        Array.Fill(hp, kind.Hp);
        return hp;
    }
}
