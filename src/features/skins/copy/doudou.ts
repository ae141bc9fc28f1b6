/*
 * Supplies one Chinese slogan for both the user menu and the login texts.
 */
import type { SkinCopy } from '#i18n/tables.ts';

const slogan = 'Vorlane · 做你的史官';

export const copy: SkinCopy = {
  zh: { userMenu: { aboutSlogan: slogan }, login: { slogan } },
};
