namespace Trelm.Sample.Server.Game;

/// <summary>A client's stay on the map: it hands over the player's orders, and lets the war go on while somebody watches.</summary>
/// <param name="fail">Called when the war can't go on.</param>
sealed class MapVisit(War war, Action<Message> say, Action<Exception> fail)
{
    const int StepMilliseconds = 100;

    /// <summary>Who leaves and is back before the war has noticed needs nobody else to let it go on.</summary>
    bool isGoingOn;

    /// <summary>Orders that can't be carried out are refused, and change nothing.</summary>
    public void Answer(MessageKind kind, MessageReader message)
    {
        lock (war)
            if (Obey(kind, message) is not Refusal.None and var refusal) say(new Message(MessageKind.Refused).Add((uint)refusal));
    }

    public void End()
    {
        lock (war)
            if (war.Watcher == say) war.Watcher = null;
    }

    Refusal Obey(MessageKind kind, MessageReader message)
    {
        switch (kind)
        {
            case MessageKind.EnterMap: return Enter();
            case MessageKind.LeaveMap:
                End();
                return Refusal.None;
            case MessageKind.EnterDungeon: return Show(City.Mines);
            case MessageKind.LeaveDungeon: return Show(City.Island);
            case MessageKind.Scout: return war.VillageOf(message.Number()) is { } village ? war.Scout(village) : Refusal.Impossible;
            case MessageKind.Retreat: return war.Obey(message.Number(), war.Retreat);
            case MessageKind.DigIn: return war.Obey(message.Number(), war.DigIn);
        }
        if (kind is not (MessageKind.March or MessageKind.Attack or MessageKind.Storm)) return Refusal.Impossible;
        var (army, target) = (message.Number(), message.Number());
        return war.Obey(army, found => kind switch
        {
            MessageKind.March => war.March(found, (int)target),
            MessageKind.Attack => war.ArmyOf(target) is { } foe ? war.Attack(found, foe) : Refusal.Impossible,
            _ => war.VillageOf(target) is { } village ? war.Storm(found, village) : Refusal.Impossible,
        });
    }

    Refusal Enter()
    {
        TellTime();
        Show(City.Island);
        war.Watcher = say;
        war.Describe();
        if (!isGoingOn) _ = GoOn();
        return Refusal.None;
    }

    Refusal Show(City city)
    {
        say(city.Tell());
        return Refusal.None;
    }

    void TellTime()
    {
        var now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        say(new Message(MessageKind.Time).Add((uint)(now / 1000)).Add((uint)(now % 1000)));
    }

    async Task GoOn()
    {
        isGoingOn = true;
        for (var last = Environment.TickCount64; ;)
        {
            await Task.Delay(StepMilliseconds);
            var now = Environment.TickCount64;
            lock (war)
            {
                try
                {
                    for (; war.Watcher == say && last + StepMilliseconds <= now; last += StepMilliseconds) war.Step(StepMilliseconds / 1000f);
                    if (war.Watcher == say) continue;
                }
                catch (Exception exception) { fail(exception); }
                isGoingOn = false;
                return;
            }
        }
    }
}
