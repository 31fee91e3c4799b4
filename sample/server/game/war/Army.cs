namespace Trelm.Sample.Server.Game;

/// <summary>An army: where it stands, where it goes, and what each of its figures has left.</summary>
sealed class Army(uint id, Side side, string name, ArmyKind kind, int count, int home, Officer officer = Officer.None)
{
    /// <summary>Seconds between two steps of recovery, and the part of its hit points that a figure gets back in each.</summary>
    const float RecoveryPause = 2f, RecoveryPart = 0.05f;

    /// <summary>Of each figure, whose number is its place here from 1 on; 0 for the dead.</summary>
    public int[] Hp { get; } = Full(count, kind);

    /// <summary>The nodes ahead.</summary>
    readonly Queue<int> way = [];

    /// <summary>Seconds since it left the last node, and since it last recovered.</summary>
    float walked, rested;

    public uint Id => id;
    public Side Side => side;
    public Officer Officer => officer;
    public string Name => name;
    public ArmyKind Kind { get; } = kind;
    public int Home { get; } = home;
    public int Node { get; private set; } = home;

    /// <summary>It looks from the first of these nodes to the second.</summary>
    public (int From, int To) View { get; private set; } = (home, home);

    /// <summary>It has made itself ready to fire here.</summary>
    public bool IsReady { get; private set; }

    /// <summary>It is on the map.</summary>
    public bool IsPresent { get; set; } = true;
    public ArmyState State { get; set; }

    /// <summary>Whom it fights, or is on its way to.</summary>
    public Army? Target { get; set; }

    /// <summary>The village that it is to take.</summary>
    public Village? Prize { get; set; }

    /// <summary>Seconds that its player's order still counts for more than the play.</summary>
    public float Ordered { get; set; }

    /// <summary>Each figure's weapon.</summary>
    public Gun[] Guns { get; } = [.. Enumerable.Range(0, count).Select(static _ => new Gun())];

    public IEnumerable<int> Way => way;
    public bool IsMoving => way.Count > 0;
    public bool IsAlive => Hp.Any(static hp => hp > 0);
    public bool IsWhole => Hp.All(hp => hp == Kind.Hp);

    /// <summary>Seconds until it is there.</summary>
    public float TimeLeft => way.Count * StepTime - walked;

    float StepTime => 2f * Ground.InnerRadius / Kind.Speed;

    public void Follow(IEnumerable<int> nodes)
    {
        way.Clear();
        foreach (var node in nodes) way.Enqueue(node);
        if (way.Count == 0) walked = 0f;
        else IsReady = false;
    }

    /// <summary>Turns to whom it fights.</summary>
    public void Face(Army target) => (View, IsReady) = ((Node, target.Node), true);

    public void Halt() => Follow([]);

    /// <summary>True when it has come to another node: only there it may halt.</summary>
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

    /// <summary>Whole again, and at home.</summary>
    public void Restore()
    {
        Full(Hp.Length, Kind).CopyTo(Hp, 0);
        (Node, View, IsReady, State, Target, Prize, Ordered, IsPresent) = (Home, (Home, Home), false, ArmyState.Waiting, null, null, 0f, true);
        Halt();
    }

    /// <summary>Who lives gets better where nobody shoots; true when that shows.</summary>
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
