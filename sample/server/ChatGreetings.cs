namespace Trelm.Sample.Server;

/// <summary>The messages that the chat room contains at the start: in several languages, long and short, some with pictures.</summary>
static class ChatGreetings
{
    const int Count = 40;

    static readonly (long User, string Name, string Text)[] talk =
    [
        (1, "Iron Falcon", "Welcome to the front, everybody."),
        (2, "Grey Wolf", "Who holds the bridge in the north?"),
        (3, "林小雨", "北部的桥在我们手里。<image|name=common.IconFuel|size=36+36>燃料还够两天，请尽快派车队过来，路上小心侦察兵。"),
        (4, "Olga Petrova", "Колонны замечены у реки. Держите склады полными."),
        (5, "Éloïse Martin", "Les réserves arrivent ce soir : <style|color=F2CF7AFF>1 200 provisions</style> et trois camions."),
        (6, "يوسف حداد", "وصلت التعزيزات إلى المدينة. أرسلوا 12 وحدة قبل الساعة 12:30."),
        (7, "Silent Harbour", "<image|name=common.IconSteel|size=36+36> for <image|name=common.IconFuel|size=36+36>, anybody?"),
        (8, "Amber Lantern", "The scouts came back from the eastern ridge before dawn. Two columns march on the river road, one of them with guns; they rest by day and have no cover from the hills. If we take the mill tonight, they can't cross before the rain."),
    ];

    /// <summary>All messages, the oldest first.</summary>
    public static IEnumerable<(long User, string Name, string Text)> All =>
        Enumerable.Range(0, Count - 2).Select(i => talk[i % talk.Length])
            .Append((9, "Headquarters", "<style|value=title|color=F2CF7AFF>New orders</style><br>Hold the bridges and fill your depots. <url|value=https://example.org/orders><u>Read more</u></url><br><button|title=Collect|func=CollectSupplies>"))
            .Append((10, "Winter Raven", "We do. Bring fuel <image|name=common.IconFuel|size=36+36> when you come."));
}
