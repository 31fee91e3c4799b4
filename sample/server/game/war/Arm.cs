namespace Trelm.Sample.Server.Game;

enum Arm { Infantry, Armour, Guns, Building }
