import type { TextKey } from '#i18n/keys.ts';
import { shownTexts } from '#i18n/tables.ts';
import { textsOfLoadedLanguages } from '#i18n/texts.ts';
import en from '../../locales/en.json' with { type: 'json' };
import es from '../../locales/es.json' with { type: 'json' };
import fr from '../../locales/fr.json' with { type: 'json' };
import ja from '../../locales/ja.json' with { type: 'json' };
import ko from '../../locales/ko.json' with { type: 'json' };
import zh from '../../locales/zh.json' with { type: 'json' };

// The service writes files in the language of each user, so it needs all texts of the client at once.
shownTexts.setState({ tables: { zh, en, ja, ko, es, fr } });

/**
 * Returns a text of the client in all languages. The assistant needs them to recognise questions that were sent with a
 * button of the client.
 */
export const clientTexts = (key: TextKey): string[] => textsOfLoadedLanguages(key);
