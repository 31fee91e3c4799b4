using Trelm.Map;

namespace Trelm.Battle;

/// <summary>Camera and sound as the battle needs them. They stand above it and fill this in; without them it goes on, unseen and unheard.</summary>
public static class BattleStage
{
    static BattleStage() => App.RunEnded += static () => (FindActivationZone, Sounds, ShakeCamera) = (null, null, null);

    /// <summary>What the main camera sees.</summary>
    public static Func<ObjectActivationZone?>? FindActivationZone { get; set; }

    /// <summary>Null where nothing is heard.</summary>
    public static IUnitSounds? Sounds { get; set; }

    /// <summary>Shakes the camera from a place, after some seconds.</summary>
    public static Action<Vector3, float>? ShakeCamera { get; set; }

    public static ObjectActivationZone? ActivationZone => FindActivationZone?.Invoke();

    /// <summary>Without a camera that could tell, all is in view.</summary>
    public static bool IsInView(Bounds box) => ActivationZone?.TestAABB(box) ?? true;
}
