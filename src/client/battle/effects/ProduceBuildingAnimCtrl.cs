namespace Trelm.Battle;

/// <summary>Shows on a building's model how it works, burns and breaks.</summary>
public sealed class ProduceBuildingAnimCtrl : Component;
