namespace Trelm.UI;

/// <summary>The layers of a card, which move a little against one another, so that it looks deep.</summary>
public abstract class Card3DLayers : Component
{
    [Exposed]
    public enum MotionMode { Position = 1, Rotation, All }

    /// <summary>What follows the targets. The same three numbers are a place or angles; 0 is both, too.</summary>
    [Exposed] public MotionMode motionMode;

    /// <summary>A factor for each axis; -1 turns it round.</summary>
    [Exposed] public Vector3 ReversePosition = Vector3.One;
    [Exposed] public float stayTime = 3f;
    [Exposed] public List<GameObject> targetList = [];

    protected readonly List<Vector3> curTransformList = [], origTransformList = [];

    protected override void OnCreated()
    {
        foreach (var layer in targetList)
        {
            var place = layer.IsAlive() ? layer.Transform.LocalPosition : Vector3.Zero;
            curTransformList.Add(place);
            origTransformList.Add(place);
        }
    }

    protected void Follow(int index, Vector3 target, float factor)
    {
        curTransformList[index] = target;
        var layer = targetList[index].Transform;
        if (motionMode != MotionMode.Rotation) layer.LocalPosition = Maths.Lerp(layer.LocalPosition, target, factor);
        if (motionMode != MotionMode.Position) layer.LocalRotation = Rotation.Lerp(layer.LocalRotation, Rotation.Euler(target), factor);
    }

    /// <summary>Brings a layer nearer to its rest; a long frame takes it there, not beyond.</summary>
    /// <returns>The square of the distance that is left.</returns>
    protected float Return(int index, float factor)
    {
        if (!targetList[index].IsAlive()) return 0f;
        var layer = targetList[index].Transform;
        curTransformList[index] = layer.LocalPosition = Maths.Lerp(layer.LocalPosition, origTransformList[index], factor);
        return Vector3.DistanceSquared(layer.LocalPosition, origTransformList[index]);
    }
}
