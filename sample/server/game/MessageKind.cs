namespace Trelm.Sample.Server.Game;

/// <summary>The kinds of messages. Those below 100 are sent by the client, the others by the server.</summary>
enum MessageKind : ushort
{
    Login = 1, Collect = 2, AskCommanders = 3, Order = 4,
    EnterMap = 10, LeaveMap = 11, EnterDungeon = 12, LeaveDungeon = 13,
    Scout = 20, March = 21, Attack = 22, Storm = 23, Retreat = 24, DigIn = 25,

    Welcome = 101, Stores = 102, Commanders = 103,
    Time = 110, City = 111, Sides = 112, Villages = 113, Territory = 114, Fog = 115, Trench = 116, Complete = 117,
    Joined = 120, Left = 121, UnderAttack = 122,
    Army = 130, Marches = 131, Halts = 132, Fights = 133, Target = 134, Hit = 135,
    Reloading = 136, Health = 137, Gone = 138, Strike = 139, Heal = 140,
    Refused = 150,
}
