/*
 * Gathers the privacy policy and the terms in each language into one record, looked up by language
 * code.
 */
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { LegalDocuments } from './legalDocument.ts';
import { en } from './texts/en.tsx';
import { es } from './texts/es.tsx';
import { fr } from './texts/fr.tsx';
import { ja } from './texts/ja.tsx';
import { ko } from './texts/ko.tsx';
import { zh } from './texts/zh.tsx';

/**
 * The shorthand keys make each import name double as the language code, so the names must match
 * `LanguageCode`. The `Record` type turns a language without documents into a compile error.
 */
export const legalDocuments: Record<LanguageCode, LegalDocuments> = { zh, en, ja, ko, es, fr };
