namespace Trelm.Sample.Server.Game;

// Messages that tell the client about the war.
sealed partial class War
{
    /// <summary>Sends the whole state of the war, for a client that begins to watch.</summary>
    public void Describe()
    {
        TellLand();
        // Describe all armies before their fights, because a fight names both armies. The client shows the armies one after another, so
        // start with those near the player's city.
        var home = villages.First(village => village.Owner == Own && village.IsBase);
        var present = armies.Where(static army => army.IsPresent);
        foreach (var army in present.OrderBy(army => Ground.Distance(army.Node, home.Node))) Describe(army);
        foreach (var army in present) TellActivity(army);
        foreach (var village in villages.Where(static village => village.Attacker is not null)) TellAttack(village);
        // Destroyed buildings leave ruins. To show them, describe each building and then report that it is gone.
        foreach (var building in destroyedArmies.Keys.Where(static army => army.Kind.Arm == Arm.Building))
        {
            Describe(building);
            Say(new Message(MessageKind.Gone).Add(building.Id));
        }
        TellTrenches();
        Say(new Message(MessageKind.Complete));
    }

    /// <summary>Sends the sides of the war, the villages with their owners, and the uncovered part of the map.</summary>
    void TellLand()
    {
        Side[] sides = [Own, Theatre.Red, Theatre.Northmen, Theatre.Horde];
        var sidesMessage = new Message(MessageKind.Sides).Add((uint)sides.Length);
        foreach (var side in sides) sidesMessage.Add(side.Id).Add(side.Name).Add(side.Relation).Add(side.Color);
        Say(sidesMessage);

        var villagesMessage = new Message(MessageKind.Villages).Add((uint)villages.Length);
        foreach (var village in villages) villagesMessage.Add(village.Name).Add((uint)village.Level);
        Say(villagesMessage);

        foreach (var side in sides)
        {
            var owned = villages.Where(village => village.Owner == side).ToArray();
            if (owned.Length == 0) continue;
            var bases = owned.Where(static village => village.IsBase).Select(static village => village.Id);
            var others = owned.Where(static village => !village.IsBase).Select(static village => village.Id);
            Say(new Message(MessageKind.Territory).Add(side.Id).Add([.. bases]).Add([.. others]));
        }
        Say(fog.Tell([.. fog.Known]));
    }

    /// <summary>Sends everything that the client has to know about an army or a building to show it.</summary>
    void Describe(Army army)
    {
        // The client shows the range of guns only.
        var shownRange = army.Kind.Arm == Arm.Guns ? (uint)army.Kind.Weapon.Range : 0;
        Say(new Message(MessageKind.Army)
            .Add(army.Id).Add(army.Side.Id).Add(army.Name)
            .Add(army.Kind.Id).Add(army.Kind.Power).Add((uint)army.Kind.Hp).Add(shownRange).Add((uint)army.Officer)
            .Add((uint)army.Node).Add((uint)army.State)
            .Add((uint)army.Facing.From).Add((uint)army.Facing.To).Add(army.IsReady)
            .Add([.. army.Hp.Select(static hp => (uint)hp)]));
    }

    /// <summary>Reports the march or the fight of an army, for a client that begins to watch.</summary>
    void TellActivity(Army army)
    {
        if (army.IsMoving) TellWay(army);
        else if (army.Target is { IsPresent: true } target)
        {
            TellFight(army, target);
            Fire.TellAims(army, target, Say);
        }
    }

    void TellFight(Army army, Army target) =>
        Say(new Message(MessageKind.Fights).Add(army.Id).Add((uint)army.Node).Add((uint)army.State).Add(target.Id));

    void TellHalt(Army army) => Say(new Message(MessageKind.Halts).Add(army.Id).Add((uint)army.Node).Add((uint)army.State));

    void TellHealth(Army army) => Say(new Message(MessageKind.Health).Add(army.Id).Add([.. army.Hp.Select(static hp => (uint)hp)]));

    /// <summary>Reports the nodes that are still ahead of an army, and the milliseconds until it reaches the last one.</summary>
    void TellWay(Army army) =>
        Say(new Message(MessageKind.Marches)
            .Add(army.Id).Add((uint)army.Node).Add((uint)army.State)
            .Add((uint)(army.TimeLeft * 1000f)).Add([.. army.Way.Select(static node => (uint)node)]));

    void TellAttack(Village village) => Say(new Message(MessageKind.UnderAttack).Add(village.Id).Add(village.Attacker?.Side.Id ?? 0));

    void TellTrenches() => Say(new Message(MessageKind.Trench).Add(entrenchedUntil));

    void Say(Message message) => Watcher?.Invoke(message);
}
