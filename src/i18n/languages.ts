import { allTexts, startTexts } from '#text-tables';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedText } from '#base/stored.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { fetchTexts, loadTexts, shownTexts, type TextSet } from './tables.ts';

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

const pauseBeforeRetry = () => new Promise((resolve) => setTimeout(resolve, 3000));

/** Loads all texts of a language. Repeats failed requests until the user chooses another language. */
export const loadAllTexts = singleFlight(async (code: LanguageCode) => {
  while (requestedLanguage === code && !(await loadTexts(code, allTexts))) await pauseBeforeRetry();
}, String);

/**
 * Loads texts in the requested language. If that fails, loads them in Chinese, and repeats the request later. Returns
 * false if both have failed.
 */
async function loadTextsOrChinese(texts: TextSet): Promise<boolean> {
  const code = requestedLanguage;
  if (await loadTexts(code, texts)) return true;
  void pauseBeforeRetry().then(() => loadAllTexts(code));
  return loadTexts('zh', texts);
}

async function loadFirstTexts(): Promise<void> {
  const areLoaded = await loadTextsOrChinese(startTexts);
  if (!areLoaded) throw new Error('The first texts could not be loaded');
}

/** Resolves when the texts of the first screen have loaded. */
export const firstTexts = loadFirstTexts();

/** Switches the language after its texts have loaded or failed to load. */
async function switchTo(code: LanguageCode): Promise<void> {
  requestedLanguage = code;
  await loadTextsOrChinese(allTexts);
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

/**
 * Loads the texts of a module. Throws if their file is gone after an update, so that the caller can reload the page.
 */
async function loadModuleTexts(texts: TextSet): Promise<void> {
  try {
    await fetchTexts(requestedLanguage, texts);
  } catch (failure) {
    if (isChunkLoadError(failure)) throw failure;
    await loadTextsOrChinese(texts);
  }
}

/** Loads a module together with its texts. The build wraps each `import()` in this function. */
export async function withTexts<Module>(module: Promise<Module>, texts: TextSet): Promise<Module> {
  const [loaded] = await Promise.all([module, texts && loadModuleTexts(texts)]);
  return loaded;
}
