namespace Trelm.Shell;

/// <summary>
/// The message for players whose device cannot draw the game. It is stored in the code, because no assets can be loaded yet.
/// </summary>
static class NotSupportedText
{
    public static string In(SystemLanguage language) => language switch
    {
        SystemLanguage.Chinese or SystemLanguage.ChineseSimplified => "你的设备不支持本游戏，请更换设备。",
        SystemLanguage.ChineseTraditional => "你的設備不支持本遊戲，請更換設備。",
        SystemLanguage.Arabic => "هذا الجهاز لا يدعم اللعبة. يرجى استخدام جهاز آخر.",
        SystemLanguage.German => "Spiel auf diesem Gerät nicht unterstützt. Bitte versuchen Sie es mit einem anderen Gerät.",
        SystemLanguage.Spanish => "El juego no es compatible con este dispositivo. Prueba con otro dispositivo.",
        SystemLanguage.French => "Jeu non pris en charge sur cet appareil. Veuillez essayer sur un autre.",
        SystemLanguage.Indonesian => "Game tidak didukung pada perangkat ini. Coba perangkat lain.",
        SystemLanguage.Italian => "Gioco non supportato su questo dispositivo. Prova con un dispositivo diverso.",
        SystemLanguage.Korean => "사용하신 디바이스는 본 게임을 지원하지 않으므로 기타 디바이스로 교체해주세요.",
        SystemLanguage.Portuguese => "O jogo não é compatível com este dispositivo. Tente usar outro dispositivo.",
        SystemLanguage.Russian => "Игра не поддерживается на данном устройстве. Попробуйте другое.",
        SystemLanguage.Thai => "เกมไม่รองรับบนอุปกรณ์นี้ กรุณาลองอุปกรณ์อื่น",
        SystemLanguage.Turkish => "Oyun bu cihazda desteklenmiyor. Lütfen başka bir cihaz dene.",
        SystemLanguage.Vietnamese => "Trò chơi không được hỗ trợ trên thiết bị này. Vui lòng thử thiết bị khác.",
        _ => "Game not supported on this device. Please try another device.",
    };
}
