import { loadWithChunkReload } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedText } from '#base/stored.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { shownTexts } from './tables.ts';

const chosenLanguage = storedText('vorlane.lang');

const isLanguageCode = (value: string | undefined): value is LanguageCode =>
  value !== undefined && Object.hasOwn(SUPPORTED_LANGUAGES, value);

/** Returns the language chosen on this device, or else the language of the browser. */
function detectLanguage(): LanguageCode {
  const chosen = chosenLanguage.read();
  if (isLanguageCode(chosen)) return chosen;
  const preferred = globalThis.window?.navigator.language;
  if (!preferred) return 'zh';
  const code = preferred.slice(0, 2).toLowerCase();
  return isLanguageCode(code) ? code : 'en';
}

/** The language that the page shows as soon as its texts have loaded. */
let requestedLanguage = detectLanguage();
shownTexts.setState({ language: requestedLanguage });

export const currentLanguage = (): LanguageCode => shownTexts.getState().language;

export const currentLocale = (): string => SUPPORTED_LANGUAGES[currentLanguage()].locale;

/** Loads the texts of a language at its first use. */
const loadTexts = singleFlight(async (code: LanguageCode) => {
  if (shownTexts.getState().tables[code]) return;
  const { default: table } = await loadWithChunkReload(
    `texts-${code}`,
    () => import(`../../locales/${code}.json`, { with: { type: 'json' } }),
  );
  shownTexts.setState(({ tables }) => ({ tables: { ...tables, [code]: table } }));
}, String);

/** Resolves when the texts of the first screen have loaded. */
export const firstTexts = loadTexts(requestedLanguage);

/** Switches the language after its texts have loaded. If that fails, the page keeps its language. */
async function switchTo(code: LanguageCode): Promise<void> {
  requestedLanguage = code;
  try {
    await loadTexts(code);
  } catch (failure) {
    console.warn(`[i18n] failed to load ${code}`, failure);
    return;
  }
  if (requestedLanguage === code) shownTexts.setState({ language: code });
}

/** Stores the chosen language on this device, and switches to it. Other windows switch, too. */
export function setLanguage(code: LanguageCode): Promise<void> {
  chosenLanguage.write(code);
  return switchTo(code);
}

chosenLanguage.follow(() => void switchTo(detectLanguage()));

/** Calls the listener now and whenever the language changes. */
export function followLanguage(listener: (code: LanguageCode) => void): void {
  listener(currentLanguage());
  shownTexts.subscribe(({ language }, before) => {
    if (language !== before.language) listener(language);
  });
}
