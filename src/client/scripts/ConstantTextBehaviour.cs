namespace Trelm.Scripts;

/// <summary>Translates a text that was written in the scene or template, by means of a script.</summary>
public sealed class ConstantTextBehaviour : LuaBehaviour
{
    public string ConstantText = "";

    /// <inheritdoc cref="LuaBehaviour.Create(GameObject, string)"/>
    public static new ConstantTextBehaviour Create(GameObject attach, string luaPath) => Create<ConstantTextBehaviour>(attach, luaPath);

    /// <summary>Starts the translating script, and passes the key of the text to it.</summary>
    protected override void OnCreated()
    {
        LuaPath = "Logic/UI/Common/UIConstantTextCtrl";
        // The key consists of a fixed beginning and the text itself. In the table of translations, it leads to the text in all languages.
        if (ConstantText.Length == 0) userData.Clear();
        else userData.Add($"ConstantText#simplified_chinese#{ConstantText}");
        OnInit();
    }
}
