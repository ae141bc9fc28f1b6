import { allTexts, startTexts } from '#text-tables';
import { isChunkLoadError } from '#base/chunkReload.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedText } from '#base/stored.ts';
import { SUPPORTED_LANGUAGES, type LanguageCode } from './supportedLanguages.ts';
import { fetchTexts, loadTexts, shownTexts } from './tables.ts';

const chosenLanguage = storedText('vorlane.lang');

const isLanguageCode = (value: string | undefined): value is LanguageCode =>
  value !== undefined && Object.hasOwn(SUPPORTED_LANGUAGES, value);

/** The language chosen on this device, else that of its browser if there are texts for it. Node has neither. */
function detectLanguage(): LanguageCode {
  const chosen = chosenLanguage.read();
  if (isLanguageCode(chosen)) return chosen;
  const preferred = globalThis.window?.navigator.language;
  if (!preferred) return 'zh';
  const code = preferred.slice(0, 2).toLowerCase();
  return isLanguageCode(code) ? code : 'en';
}

let wanted = detectLanguage();

export const currentLanguage = (): LanguageCode => shownTexts.getState().language;

export const currentLocale = (): string => SUPPORTED_LANGUAGES[currentLanguage()].locale;

const pause = () => new Promise((resolve) => setTimeout(resolve, 3000));

/** Brings all texts of a language, however often that takes, for as long as it is wanted. */
export const bringAllTexts = singleFlight(async (code: LanguageCode) => {
  while (wanted === code && !(await loadTexts(code, allTexts))) await pause();
}, String);

/** Brings texts in the wanted language, else in Chinese until they arrive. */
async function bringTexts(texts: string): Promise<boolean> {
  const code = wanted;
  if (await loadTexts(code, texts)) return true;
  void pause().then(() => bringAllTexts(code));
  return loadTexts('zh', texts);
}

/** Switches once the texts are there, or have failed to arrive. */
async function show(code: LanguageCode): Promise<void> {
  wanted = code;
  await bringTexts(allTexts);
  if (wanted === code) shownTexts.setState({ language: code });
}

/** Keeps the choice on this device, for its other windows, too. */
export function setLanguage(code: LanguageCode): Promise<void> {
  chosenLanguage.write(code);
  return show(code);
}

chosenLanguage.follow(() => void show(detectLanguage()));

/** Runs the listener now and at every change of the language. */
export function followLanguage(listener: (code: LanguageCode) => void): void {
  listener(currentLanguage());
  shownTexts.subscribe(({ language }, before) => {
    if (language !== before.language) listener(language);
  });
}

shownTexts.setState({ language: wanted });

async function bringFirstTexts(): Promise<void> {
  if (!(await bringTexts(startTexts))) throw new Error('The first texts could not be loaded');
}

/** Settles when the first screen can be read. */
export const firstTexts = bringFirstTexts();

/** The part that they belong to may only be fetched ahead: whoever shows it renews the page where they are gone. */
async function bringTextsOfPart(texts: string): Promise<void> {
  try {
    await fetchTexts(wanted, texts);
  } catch (failure) {
    if (isChunkLoadError(failure)) throw failure;
    await bringTexts(texts);
  }
}

/** A module with the texts that it needs. The build puts this around every `import()`. */
export async function withTexts<Module>(module: Promise<Module>, texts: string): Promise<Module> {
  const [loaded] = await Promise.all([module, texts && bringTextsOfPart(texts)]);
  return loaded;
}
