import { t } from '#i18n/texts.ts';

/** The initial content of the usual sections, without their headings. */
const starters = {
  intro: () => '',
  topics: () => `${t('conference.editor.sectionContent.topics')}\n`,
  agenda: () =>
    `${t('conference.editor.sectionContent.agenda')}\n| --- | --- | --- |\n|  |  |  |\n`,
  organizations: () => `${t('conference.editor.sectionContent.organizations')}\n`,
};

export type SectionStarter = keyof typeof starters;

export const sectionStarters = Object.keys(starters) as SectionStarter[];

/** Returns the text with a new section at its end, in the user's language. */
export function withSection(body: string, starter: SectionStarter): string {
  const written = body.trimEnd();
  const heading = t(`conference.editor.section.${starter}`);
  return `${written && `${written}\n\n`}## ${heading}\n\n${starters[starter]()}`;
}
