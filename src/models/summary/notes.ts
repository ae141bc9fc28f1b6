import {
  CausalStatus,
  ContentItemType,
  type FullContentItem,
  SectionPresentation,
} from '#schema/agent/summary/v1/section_notes_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type { ContentItem } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';
import { ifAny, spokenRecord } from './spokenTexts.ts';

const mapContentItem = (item: FullContentItem, { says, evidence }: SectionReader): ContentItem => ({
  ...spokenRecord({ text: says(item, 'text') }),
  kind: enumWord(ContentItemType, item.type) ?? 'normal',
  causal_status: enumWord(CausalStatus, item.causalStatus),
  assignee_hint: item.assigneeHint || undefined,
  sources: item.sources.map(evidence),
});

/** Reads the sections about the content of a conversation. */
export const noteSections: SectionReaders<
  | 'fullContentTemplate'
  | 'topicsTemplate'
  | 'chaptersTemplate'
  | 'quotesTemplate'
  | 'speakersTemplate'
  | 'questionsTemplate'
  | 'decisionsTemplate'
> = {
  fullContentTemplate: (template, reader) => ({
    kind: 'full_content',
    ...spokenRecord({ content: reader.says(template, 'fullContent') }),
    groups: template.sections.map((group) => ({
      ...spokenRecord({ title: reader.says(group, 'title') }),
      presentation: enumWord(SectionPresentation, group.presentation),
      items: group.items.map((item) => mapContentItem(item, reader)),
    })),
  }),

  topicsTemplate: ({ topics }, { says, evidence }) => ({
    kind: 'topics',
    topics: topics.map((topic) => ({
      ...spokenRecord({ title: says(topic, 'title'), summary: says(topic, 'summary') }),
      sources: topic.sources.map(evidence),
    })),
  }),

  chaptersTemplate: ({ chapters }, { says, saysEach, evidence }) => ({
    kind: 'chapters',
    chapters: chapters.map((chapter) => ({
      ...spokenRecord({
        title: says(chapter, 'title'),
        summary: says(chapter, 'summary'),
        key_points: saysEach(chapter.keyPoints, chapter.annotatedKeyPoints),
      }),
      sources: chapter.sources.map(evidence),
    })),
  }),

  quotesTemplate: ({ quotes }, { says, nameOf, evidence }) => ({
    kind: 'quotes',
    quotes: quotes.map((quote) => ({
      ...spokenRecord({
        content: says(quote, 'content'),
        speaker: ifAny(nameOf(quote.speakerRef, quote.speaker)),
        context: ifAny(says(quote, 'context')),
      }),
      source: quote.source && evidence(quote.source),
    })),
  }),

  speakersTemplate: ({ speakers }, { says, saysEach, nameOf, evidence }) => ({
    kind: 'speakers',
    speakers: speakers.map((each) => ({
      ...spokenRecord({
        name: nameOf(each.speaker),
        summary: says(each, 'summary'),
        key_points: saysEach(each.keyPoints, each.annotatedKeyPoints),
      }),
      sources: each.sources.map(evidence),
    })),
  }),

  questionsTemplate: ({ questions }, { says, evidence }) => ({
    kind: 'questions',
    questions: questions.map((question) => ({
      ...spokenRecord({
        question: says(question, 'question'),
        answer:
          question.resolution.case === 'answered'
            ? says(question.resolution.value, 'answer')
            : { text: undefined },
      }),
      sources: question.sources.map(evidence),
    })),
  }),

  decisionsTemplate: ({ decisions }, { says, nameOf, evidence }) => ({
    kind: 'decisions',
    decisions: decisions.map((decision) => ({
      ...spokenRecord({
        title: says(decision, 'title'),
        content: says(decision, 'content'),
        reason: ifAny(says(decision, 'reason')),
        owner: ifAny(nameOf(decision.ownerSpeaker, decision.ownerDisplayName)),
      }),
      sources: decision.sources.map(evidence),
    })),
  }),
};
