namespace Trelm.Sample.Server.Game;

// Messages that tell the client about the war.
sealed partial class War
{
    /// <summary>Sends the whole state of the war, for a client that begins to watch.</summary>
    public void Describe()
    {
        Side[] sides = [Own, Theatre.Red, Theatre.Northmen, Theatre.Horde];
        var told = new Message(MessageKind.Sides).Add((uint)sides.Length);
        foreach (var side in sides) told.Add(side.Id).Add(side.Name).Add(side.Relation).Add(side.Color);
        Say(told);
        told = new Message(MessageKind.Villages).Add((uint)villages.Length);
        foreach (var village in villages) told.Add(village.Name).Add((uint)village.Level);
        Say(told);
        foreach (var side in sides)
        {
            var land = villages.Where(village => village.Owner == side).ToLookup(static village => village.IsBase, static village => village.Id);
            if (land.Count > 0) Say(new Message(MessageKind.Territory).Add(side.Id).Add([.. land[true]]).Add([.. land[false]]));
        }
        Say(fog.Tell([.. fog.Known]));
        // Describe all armies before their fights, because a fight names both armies. The client shows the armies one after another, so
        // start with those near the player's city.
        var home = villages.First(village => village.Owner == Own && village.IsBase);
        foreach (var army in armies.Where(static army => army.IsPresent).OrderBy(army => Ground.Distance(army.Node, home.Node))) Describe(army);
        foreach (var army in armies.Where(static army => army.IsPresent)) TellWhatItDoes(army);
        foreach (var village in villages.Where(static village => village.Attacker is not null)) TellAttack(village);
        // Destroyed buildings leave ruins. To show them, describe each building and then report that it is gone.
        foreach (var building in lost.Keys.Where(static army => army.Kind.Arm == Arm.Building))
        {
            Describe(building);
            Say(new Message(MessageKind.Gone).Add(building.Id));
        }
        TellTrenches();
        Say(new Message(MessageKind.Complete));
    }

    void Describe(Army army)
    {
        Say(new Message(MessageKind.Army).Add(army.Id).Add(army.Side.Id).Add(army.Name).Add(army.Kind.Id).Add(army.Kind.Power).Add((uint)army.Kind.Hp)
            .Add(army.Kind.Arm == Arm.Guns ? (uint)army.Kind.Weapon.Range : 0).Add((uint)army.Officer)
            .Add((uint)army.Node).Add((uint)army.State).Add((uint)army.View.From).Add((uint)army.View.To).Add(army.IsReady).Add([.. army.Hp.Select(static hp => (uint)hp)]));
    }

    void TellWhatItDoes(Army army)
    {
        if (army.IsMoving) TellWay(army);
        else if (army.Target is { IsPresent: true } target)
        {
            TellFight(army, target);
            Fire.TellAims(army, target, Say);
        }
    }

    void TellFight(Army army, Army target) => Say(new Message(MessageKind.Fights).Add(army.Id).Add((uint)army.Node).Add((uint)army.State).Add(target.Id));

    /// <summary>Reports the nodes that are still ahead of an army, and the milliseconds until it reaches the last one.</summary>
    void TellWay(Army army) =>
        Say(new Message(MessageKind.Marches).Add(army.Id).Add((uint)army.Node).Add((uint)army.State).Add((uint)(army.TimeLeft * 1000f)).Add([.. army.Way.Select(static node => (uint)node)]));

    void TellAttack(Village village) => Say(new Message(MessageKind.UnderAttack).Add(village.Id).Add(village.Attacker?.Side.Id ?? 0));

    void TellTrenches() => Say(new Message(MessageKind.Trench).Add(entrenchedUntil));

    void Say(Message message) => Watcher?.Invoke(message);
}
