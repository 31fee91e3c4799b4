-- Translations of the texts in scenes and templates. Each key contains the text that is written there.
return {
    ['ConstantText#simplified_chinese#账号'] = { CHS = '账号', ENG = 'Account', FR = 'Compte', GE = 'Konto' },
    ['ConstantText#simplified_chinese#任意名称均可'] = {
        CHS = '任意名称均可',
        ENG = 'Any name will do',
        FR = 'tout nom convient',
        GE = 'jeder Name geht',
    },
    ['ConstantText#simplified_chinese#登录'] = { CHS = '登录', ENG = 'Log in', FR = 'Connexion', GE = 'Anmelden' },
    ['ConstantText#simplified_chinese#开发者登录'] = {
        CHS = '开发者登录',
        ENG = 'Developer login',
        FR = 'Connexion développeur',
        GE = 'Entwickler-Anmeldung',
    },
    ['ConstantText#simplified_chinese#设置中会多出开发者控制台'] = {
        CHS = '设置中会多出开发者控制台',
        ENG = 'Adds a console to the settings',
        FR = 'ajoute une console aux réglages',
        GE = 'bringt eine Konsole in die Einstellungen',
    },
}
