using System.Diagnostics.CodeAnalysis;

namespace Trelm.Foundation;

/// <summary>
/// A pool of resources that are requested by their properties, such as textures by their size. A pool with many resources
/// destroys the resources that were unused for a while. Only the main thread may use the pool.
/// </summary>
public abstract class ResourcePoolT<T, Arg, P> where T : class where P : ResourcePoolT<T, Arg, P>, new()
{
    /// <summary>With this number of resources or fewer, the pool destroys none.</summary>
    const int m_purgeSize = 48;

    /// <summary>The unused resources. Resources in use are only counted, in <see cref="m_resourcesCount"/>.</summary>
    readonly List<ResourceProxy> m_resources = new(128);

    /// <summary>Time of this pool in seconds. <see cref="Update"/> advances it.</summary>
    float m_updateTime;

    /// <summary>Number of existing resources of this pool, both in use and unused.</summary>
    public int m_resourcesCount { get; private set; }

    /// <summary>Number of resources that were created so far. The name of the next one contains it.</summary>
    public int resourceID { get; private set; }

    public static P Instance => field ??= new();

    protected abstract T Create(Arg arg);

    /// <summary>Returns true when a resource has the requested properties.</summary>
    protected abstract bool Check(T? candidate, Arg arg);

    protected abstract void OnDestroy(T resource);

    /// <summary>Returns an unused resource with the requested properties, or creates one.</summary>
    public T GetResource(Arg arg)
    {
        for (var i = 0; i < m_resources.Count; i++)
        {
            var resource = m_resources[i].Resource;
            if (!Check(resource, arg)) continue;
            RemoveUnused(i);
            return resource;
        }
        // Create uses resourceID in the name of the resource, so increase it afterwards.
        var newResource = Create(arg);
        resourceID++;
        m_resourcesCount++;
        return newResource;
    }

    /// <summary>Replaces a resource, unless it already has the requested properties. Returns true if it was replaced.</summary>
    protected bool GetResource([NotNull] ref T? resource, Arg arg)
    {
        if (resource is not null && Check(resource, arg)) return false;
        Release(ref resource);
        resource = GetResource(arg);
        return true;
    }

    /// <summary>Returns a resource to the pool and sets the caller's reference to null.</summary>
    public void Release(ref T? resource)
    {
        if (resource.IsAlive()) m_resources.Add(new(m_updateTime, resource));
        resource = null;
    }

    /// <summary>Destroys a resource, whether it is in use or not, and sets the caller's reference to null.</summary>
    public void Destroy(ref T? resource)
    {
        if (resource is null) return;
        // If the resource is unused, it is in the list of unused ones, and must not be taken from there again.
        for (var i = 0; i < m_resources.Count; i++)
        {
            if (m_resources[i].Resource != resource) continue;
            RemoveUnused(i);
            break;
        }
        // The count includes used and unused resources.
        m_resourcesCount--;
        OnDestroy(resource);
        resource = null;
    }

    /// <summary>Destroys all unused resources. Those in use remain, but are no longer counted.</summary>
    public void DestroyAll()
    {
        foreach (var unused in m_resources) OnDestroy(unused.Resource);
        m_resources.Clear();
        m_resourcesCount = 0;
    }

    /// <summary>
    /// Advances the time of the pool, and destroys the resources that were unused for at least <paramref name="autoDestroyTime"/> seconds.
    /// Destroys nothing while the pool has no more than 48 resources.
    /// </summary>
    public void Update(float timeElapsed, float autoDestroyTime)
    {
        m_updateTime += timeElapsed;
        var i = 0;
        while (i < m_resources.Count && m_resourcesCount > m_purgeSize)
        {
            var unused = m_resources[i];
            if (m_updateTime - unused.LastUsedTime < autoDestroyTime)
            {
                i++;
                continue;
            }
            OnDestroy(unused.Resource);
            m_resourcesCount--;
            // Another entry moves to this index, so check it next.
            RemoveUnused(i);
        }
    }

    /// <summary>Removes an entry from the list of unused resources. The last entry takes its place, so the order changes.</summary>
    void RemoveUnused(int index)
    {
        m_resources[index] = m_resources[^1];
        m_resources.RemoveAt(m_resources.Count - 1);
    }

    /// <summary>An unused resource, and the time of the pool at which it was released.</summary>
    readonly record struct ResourceProxy(float LastUsedTime, T Resource);
}
