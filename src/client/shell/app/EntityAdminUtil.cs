using System.Diagnostics.CodeAnalysis;

namespace Trelm.Shell;

/// <summary>Reaches the running game's services from anywhere; only once the main scene is up.</summary>
public static class EntityAdminUtil
{
    [AllowNull]
    public static EntityAdmin MyEntityAdmin
    {
        get => field ?? throw new InvalidOperationException("The game's services are asked for before the main scene is up.");
        internal set;
    }
}
