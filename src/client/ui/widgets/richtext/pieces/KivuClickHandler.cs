namespace Trelm.UI;

/// <summary>Runs what a piece of a rich text does when it is clicked.</summary>
public sealed class KivuClickHandler : Component
{
    readonly List<Action> m_handlers = [], m_handlersBuffer = [];

    public void AddHandler(Action handler) => m_handlers.Add(handler);
    public void RemoveHandler(Action handler) => m_handlers.Remove(handler);
    public void ClearHandlers() => m_handlers.Clear();

    void OnClick()
    {
        // a handler may lay the text out anew, and with it take this piece away
        m_handlersBuffer.Clear();
        m_handlersBuffer.AddRange(m_handlers);
        foreach (var handler in m_handlersBuffer) handler();
    }
}
