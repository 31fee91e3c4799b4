namespace Trelm.UI;

/// <summary>Where the lines of a label stand. Automatic follows the pivot, and the reading direction in a right-to-left language.</summary>
[Exposed]
public enum LabelAlignment { Automatic, Left, Center, Right, Justified }
