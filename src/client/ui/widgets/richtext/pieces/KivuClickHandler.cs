namespace Trelm.UI;

/// <summary>Calls its handlers when the object, which is a piece of a rich text, is clicked.</summary>
public sealed class KivuClickHandler : Component
{
    readonly List<Action> m_handlers = [];

    /// <summary>Copy of the handlers while they are being called.</summary>
    readonly List<Action> m_handlersBuffer = [];

    public void AddHandler(Action handler) => m_handlers.Add(handler);
    public void RemoveHandler(Action handler) => m_handlers.Remove(handler);
    public void ClearHandlers() => m_handlers.Clear();

    void OnClick()
    {
        // A handler can lay out the text again, which releases this piece and changes its handlers. So call them from a copy of the list.
        m_handlersBuffer.Clear();
        m_handlersBuffer.AddRange(m_handlers);
        foreach (var handler in m_handlersBuffer) handler();
    }
}
