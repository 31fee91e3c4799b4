-- Texts of scenes and templates, by what was written there.
return {
    ['ConstantText#simplified_chinese#账号'] = { CHS = '账号', ENG = 'Account', FR = 'Compte', GE = 'Konto' },
    ['ConstantText#simplified_chinese#登录'] = { CHS = '登录', ENG = 'Log in', FR = 'Connexion', GE = 'Anmelden' },
    ['ConstantText#simplified_chinese#开发者登录'] = { CHS = '开发者登录', ENG = 'Developer login', FR = 'Connexion développeur', GE = 'Entwickler-Anmeldung' },
}
