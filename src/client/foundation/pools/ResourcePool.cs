namespace Trelm.Foundation;

/// <summary>A pool of engine objects, such as textures. An object that the pool destroys exists until the end of the frame.</summary>
public abstract class ResourcePool<T, Arg, P> : ResourcePoolT<T, Arg, P> where T : EngineObject where P : ResourcePool<T, Arg, P>, new()
{
    protected override void OnDestroy(T resource) => EngineObject.Destroy(resource);
}
