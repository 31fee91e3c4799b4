using System.Diagnostics.CodeAnalysis;

namespace Trelm.Foundation;

/// <summary>Lends resources by their parameters and destroys those that lie idle, as long as more than a few are alive; for the main thread.</summary>
public abstract class ResourcePoolT<T, Arg, P> where T : class where P : ResourcePoolT<T, Arg, P>, new()
{
    /// <summary>So many live resources are kept however long they lie idle.</summary>
    const int m_purgeSize = 48;

    readonly List<ResourceProxy> m_resources = new(128);

    /// <summary>Seconds as this pool counts them.</summary>
    float m_updateTime;

    /// <summary>Live resources of this pool, lent or idle.</summary>
    public int m_resourcesCount { get; private set; }

    /// <summary>How many have been made; the next one is named by it.</summary>
    public int resourceID { get; private set; }

    public static P Instance => field ??= new();

    protected abstract T Create(Arg arg);

    /// <summary>Whether the resource is what the parameters ask for.</summary>
    protected abstract bool Check(T? candidate, Arg arg);

    protected abstract void OnDestroy(T resource);

    /// <summary>An idle resource that fits, or a new one.</summary>
    public T GetResource(Arg arg)
    {
        for (var i = 0; i < m_resources.Count; i++)
        {
            var resource = m_resources[i].Resource;
            if (!Check(resource, arg)) continue;
            RemoveIdle(i);
            return resource;
        }
        var made = Create(arg);
        resourceID++;
        m_resourcesCount++;
        return made;
    }

    /// <summary>Keeps the resource where it fits, else changes it for one that does; true where the caller holds another one now.</summary>
    protected bool GetResource([NotNull] ref T? resource, Arg arg)
    {
        if (resource is not null && Check(resource, arg)) return false;
        Release(ref resource);
        resource = GetResource(arg);
        return true;
    }

    /// <summary>Gives the resource back and clears the caller's reference.</summary>
    public void Release(ref T? resource)
    {
        if (resource.IsAlive()) m_resources.Add(new(m_updateTime, resource));
        resource = null;
    }

    /// <summary>Destroys a resource, lent or idle, and clears the caller's reference.</summary>
    public void Destroy(ref T? resource)
    {
        if (resource is null) return;
        for (var i = 0; i < m_resources.Count; i++)
        {
            if (m_resources[i].Resource != resource) continue;
            RemoveIdle(i);
            break;
        }
        m_resourcesCount--;
        OnDestroy(resource);
        resource = null;
    }

    /// <summary>Destroys all idle resources; what is lent stays with its holders and is no longer counted.</summary>
    public void DestroyAll()
    {
        foreach (var idle in m_resources) OnDestroy(idle.Resource);
        m_resources.Clear();
        m_resourcesCount = 0;
    }

    /// <summary>Lets time pass and destroys what has lain idle for so many seconds.</summary>
    public void Update(float timeElapsed, float autoDestroyTime)
    {
        m_updateTime += timeElapsed;
        for (var i = 0; i < m_resources.Count && m_resourcesCount > m_purgeSize;)
        {
            var idle = m_resources[i];
            if (m_updateTime - idle.LastUsedTime < autoDestroyTime)
            {
                i++;
                continue;
            }
            OnDestroy(idle.Resource);
            m_resourcesCount--;
            RemoveIdle(i);
        }
    }

    /// <summary>The last entry takes the place: order is not kept.</summary>
    void RemoveIdle(int index)
    {
        m_resources[index] = m_resources[^1];
        m_resources.RemoveAt(m_resources.Count - 1);
    }

    readonly record struct ResourceProxy(float LastUsedTime, T Resource);
}
