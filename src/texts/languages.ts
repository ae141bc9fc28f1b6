import { storedText } from '#base/stored.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { loadTable, shownTexts } from './tables.ts';

const chosenLanguage = storedText('vorlane.lang');

const isLanguageCode = (value: string | undefined): value is LanguageCode =>
  value !== undefined && Object.hasOwn(SUPPORTED_LANGUAGES, value);

/** The language chosen on this device, else the browser's own if there are texts for it. */
function detectLanguage(): LanguageCode {
  const chosen = chosenLanguage.read();
  if (isLanguageCode(chosen)) return chosen;
  const preferred = globalThis.navigator?.language;
  if (!preferred) return 'zh';
  const code = preferred.slice(0, 2).toLowerCase();
  return isLanguageCode(code) ? code : 'en';
}

let wanted = detectLanguage();

export const currentLanguage = (): LanguageCode => shownTexts.getState().language;

export const currentLocale = (): string => SUPPORTED_LANGUAGES[currentLanguage()].locale;

const pause = () => new Promise((resolve) => setTimeout(resolve, 3000));

/** Loads a language, else the one that stands in until it arrives. */
async function loadTexts(code: LanguageCode): Promise<boolean> {
  if (await loadTable(code)) return true;
  void retryWhileWanted(code);
  return loadTable('zh');
}

async function retryWhileWanted(code: LanguageCode): Promise<void> {
  do await pause();
  while (wanted === code && !(await loadTable(code)));
}

/** Keeps the choice on this device and switches once the texts are there, or have failed to arrive. */
export async function setLanguage(code: LanguageCode): Promise<void> {
  chosenLanguage.write(code);
  wanted = code;
  await loadTexts(code);
  if (wanted === code) shownTexts.setState({ language: code });
}

/** Runs the listener now and at every change of the language. */
export function followLanguage(listener: (code: LanguageCode) => void): void {
  listener(currentLanguage());
  shownTexts.subscribe(({ language }, before) => {
    if (language !== before.language) listener(language);
  });
}

shownTexts.setState({ language: wanted });

/** Without any table most screens would show nothing but keys, so it tries until one is there. */
async function loadFirstTexts(): Promise<void> {
  for (let there = await loadTexts(wanted); !there; there = await loadTable('zh')) await pause();
}

/** Settles when the first screen can be read. */
export const firstTexts = loadFirstTexts();
