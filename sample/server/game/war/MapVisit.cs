namespace Trelm.Sample.Server.Game;

/// <summary>
/// The visit of a client to the map. Passes the player's orders on to the war, and lets the war go on while the client watches.
/// </summary>
/// <param name="say">Sends a message to the client.</param>
/// <param name="fail">Called with the exception when an error stops the war.</param>
sealed class MapVisit(War war, Action<Message> say, Action<Exception> fail)
{
    const int StepMilliseconds = 100;

    /// <summary>
    /// True while <see cref="RunWar"/> is running. A player who leaves the map and soon comes back may find it still running, and must not
    /// start it twice.
    /// </summary>
    bool isWarRunning;

    /// <summary>
    /// Carries out an order of the player. An order that can't be carried out changes nothing, and the client is told why.
    /// </summary>
    public void Answer(MessageKind kind, MessageReader message)
    {
        lock (war)
        {
            var refusal = Obey(kind, message);
            if (refusal != Refusal.None) say(new Message(MessageKind.Refused).Add((uint)refusal));
        }
    }

    public void End()
    {
        lock (war)
            if (war.Watcher == say) war.Watcher = null;
    }

    /// <summary>Carries out an order, and returns the reason if this is impossible.</summary>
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
            case MessageKind.Scout:
                return war.VillageOf(message.Number()) is { } village ? war.Scout(village) : Refusal.Impossible;
            case MessageKind.Retreat: return war.Obey(message.Number(), war.Retreat);
            case MessageKind.DigIn: return war.Obey(message.Number(), war.DigIn);
        }
        if (kind is not (MessageKind.March or MessageKind.Attack or MessageKind.Storm)) return Refusal.Impossible;
        var armyId = message.Number();
        // Depending on the order, the number of a node, an army or a village.
        var target = message.Number();
        return war.Obey(armyId, army => kind switch
        {
            MessageKind.March => war.March(army, (int)target),
            MessageKind.Attack => war.ArmyOf(target) is { } foe ? war.Attack(army, foe) : Refusal.Impossible,
            _ => war.VillageOf(target) is { } village ? war.Storm(army, village) : Refusal.Impossible,
        });
    }

    /// <summary>Shows the island to the client, describes the war there, and lets the war go on.</summary>
    Refusal Enter()
    {
        TellTime();
        Show(City.Island);
        war.Watcher = say;
        war.Describe();
        if (!isWarRunning) _ = RunWar();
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

    /// <summary>Runs the war in steps of fixed length until the client no longer watches.</summary>
    async Task RunWar()
    {
        isWarRunning = true;
        var lastStep = Environment.TickCount64;
        while (true)
        {
            await Task.Delay(StepMilliseconds);
            var now = Environment.TickCount64;
            lock (war)
            {
                try
                {
                    // The delay can take longer than a step, so run as many steps as fit into the time that has passed.
                    for (; war.Watcher == say && lastStep + StepMilliseconds <= now; lastStep += StepMilliseconds)
                        war.Step(StepMilliseconds / 1000f);
                    if (war.Watcher == say) continue;
                }
                catch (Exception exception) { fail(exception); }
                isWarRunning = false;
                return;
            }
        }
    }
}
