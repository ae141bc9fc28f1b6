import { t } from '#i18n/texts.ts';

/** The beginnings of what most descriptions have, below their headings. */
const starters = {
  intro: () => '',
  topics: () => `${t('conference.editor.sectionContent.topics')}\n`,
  agenda: () =>
    `${t('conference.editor.sectionContent.agenda')}\n| --- | --- | --- |\n|  |  |  |\n`,
  organizations: () => `${t('conference.editor.sectionContent.organizations')}\n`,
};

export type SectionStarter = keyof typeof starters;

export const sectionStarters = Object.keys(starters) as SectionStarter[];

/** The text with one more section at its end, in the language of its writer. */
export function withSection(body: string, starter: SectionStarter): string {
  const written = body.trimEnd();
  const heading = t(`conference.editor.section.${starter}`);
  return `${written && `${written}\n\n`}## ${heading}\n\n${starters[starter]()}`;
}
