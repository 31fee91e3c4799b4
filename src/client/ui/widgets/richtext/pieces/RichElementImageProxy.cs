namespace Trelm.UI;

/// <summary>Serves pictures.</summary>
public abstract class RichElementImageProxy : RichElementProxy;
