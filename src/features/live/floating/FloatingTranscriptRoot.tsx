/*
 * Connects the messages of the main window to the view and wraps it in the theme and the toasts.
 * The frame supplies the theme, appearance and language; until it does, the stored theme
 * preferences and the current language apply.
 */
import { useEffect, useState } from 'react';
import { readThemePreferences } from '#features/skins/themes/preferences.ts';
import { ThemedPage } from '#features/skins/themes/ThemedPage.tsx';
import { getTheme } from '#features/skins/themes/themes.ts';
import { currentLanguage, setLanguage } from '#i18n/languages.ts';
import { type LanguageCode, SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { FloatingTranscript } from './FloatingTranscript.tsx';
import { useTranscriptFrames } from './useTranscriptFrames.ts';

const languages = Object.keys(SUPPORTED_LANGUAGES) as LanguageCode[];

/** Switches to the language of the main window. */
function useLanguageOf(locale?: string): void {
  // An undefined or unsupported locale finds no language, so the current one stays. The second
  // check avoids setting a language that is already in use.
  useEffect(() => {
    const language = languages.find((code) => SUPPORTED_LANGUAGES[code].locale === locale);
    if (language && language !== currentLanguage()) void setLanguage(language);
  }, [locale]);
}

/**
 * The content of the desktop application's floating transcript window. It uses the theme and the language of the main
 * window.
 */
export default function FloatingTranscriptRoot() {
  const { frame, content, mode, setMode } = useTranscriptFrames();
  // The function itself is passed, so React reads the preferences for the first render and not
  // again with every frame.
  const [preferences] = useState(readThemePreferences);
  // The appearance is used only if it is exactly `dark` or `light`; any other value falls back to
  // the preferences.
  const { ui2Theme, summaryAppearance: shown, summaryLanguage } = frame ?? {};
  useLanguageOf(summaryLanguage);
  return (
    <ThemedPage
      theme={ui2Theme ? getTheme(ui2Theme).id : preferences.theme}
      appearance={shown === 'dark' || shown === 'light' ? shown : preferences.appearance}
    >
      <ToastProvider>
        <FloatingTranscript frame={frame} content={content} mode={mode} onModeChange={setMode} />
      </ToastProvider>
    </ThemedPage>
  );
}
