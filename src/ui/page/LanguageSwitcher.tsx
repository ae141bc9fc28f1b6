import '#unbuilt.ts';

/** The inline choice of the interface language. */
export const LanguageSwitcher = (_props: { className?: string }): null => null;
