namespace Trelm.UI;

/// <summary>A widget whose purpose is to show a text.</summary>
public interface ITextWidget
{
    string text { get; set; }
}
