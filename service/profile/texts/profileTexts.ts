import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { languageFor } from '../../core/language.ts';
import { en } from './en.ts';
import { es } from './es.ts';
import { fr } from './fr.ts';
import { ja } from './ja.ts';
import { ko } from './ko.ts';
import type { ProfileTexts } from './texts.ts';
import { zh } from './zh.ts';

const languages: Record<LanguageCode, ProfileTexts> = { en, es, fr, ja, ko, zh };

export const textsFor = (accepted?: string) => languages[languageFor(accepted)];

export const allTexts = Object.values(languages);
