import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { HttpError } from '../../core/httpError.ts';
import { en } from './en.ts';
import { es } from './es.ts';
import { fr } from './fr.ts';
import { ja } from './ja.ts';
import { ko } from './ko.ts';
import type { AssistantTexts } from './texts.ts';
import { zh } from './zh.ts';

export const assistantTexts: Record<LanguageCode, AssistantTexts> = { en, es, fr, ja, ko, zh };

/**
 * Returns an answer that says why something failed. If there is no translated reason, the answer quotes the error
 * message, which may come from the user's computer. After a failed script, the answer contains its output.
 */
export function describeFailure(
  language: LanguageCode,
  { code, status, message, metadata }: HttpError,
): string {
  const { failed, reasons } = assistantTexts[language];
  const answer = failed(reasons[code] ?? reasons[status] ?? message);
  const output = metadata?.output;
  // Markdown shows indented lines as they are.
  return output ? `${answer}\n\n${output.replaceAll(/^/gm, '    ')}` : answer;
}
