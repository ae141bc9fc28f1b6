import type { ProfileTexts } from './texts.ts';
import { en } from './en.ts';
import { es } from './es.ts';
import { fr } from './fr.ts';
import { ja } from './ja.ts';
import { ko } from './ko.ts';
import { zh } from './zh.ts';

const languages: Record<string, ProfileTexts> = { en, es, fr, ja, ko, zh };

/** The language of the request, or English where the service does not speak it. */
export function languageFor(accepted = ''): string {
  const language = accepted.slice(0, 2);
  return language in languages ? language : 'en';
}

export const textsFor = (accepted?: string) => languages[languageFor(accepted)]!;

export const allTexts = Object.values(languages);
