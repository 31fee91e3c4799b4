namespace Trelm.Shell;

/// <summary>Reaches the running game's services from anywhere; only once the main scene is up.</summary>
public static class EntityAdminUtil
{
    public static EntityAdmin MyEntityAdmin => MainLoop.Instance?.LiveEntityAdmin
        ?? throw new InvalidOperationException("The game's services are asked for before the main scene is up.");
}
