using Trelm.Map;

namespace Trelm.Battle;

/// <summary>
/// Gives the battle access to the camera and the sounds. Their classes belong to the UI, on which the battle must not depend, so they
/// register themselves here. Without them, the battle has no sound and treats everything as visible.
/// </summary>
public static class BattleStage
{
    static BattleStage() => App.RunEnded += static () =>
    {
        FindActivationZone = null;
        Sounds = null;
        ShakeCamera = null;
    };

    /// <summary>Returns the component that knows what the main camera sees.</summary>
    public static Func<ObjectActivationZone?>? FindActivationZone { get; set; }

    /// <summary>Plays the sounds of the battle. Null when there is no sound.</summary>
    public static IUnitSounds? Sounds { get; set; }

    /// <summary>Shakes the camera. The parameters are the position of the cause and the delay in seconds.</summary>
    public static Action<Vector3, float>? ShakeCamera { get; set; }

    public static ObjectActivationZone? ActivationZone => FindActivationZone?.Invoke();

    /// <summary>Returns whether any part of a box is in view. Without a camera, everything is in view.</summary>
    public static bool IsInView(Bounds box) => ActivationZone?.TestAABB(box) ?? true;
}
