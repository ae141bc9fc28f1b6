/*
 * Reads the sections that retell a conversation: the full content, topics, chapters, quotes,
 * speakers, questions and decisions. Each reader maps the entries of its template in order and
 * takes texts, names and sources from the SectionReader. Texts that may be missing go through
 * ifAny, which makes them undefined, while the others stay as empty texts.
 */
import {
  CausalStatus,
  ContentItemType,
  type FullContentItem,
  SectionPresentation,
} from '#schema/agent/summary/v1/section_notes_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { ifAny, annotatedRecord } from './annotatedTexts.ts';
import type { ContentItem } from './records.ts';
import type { SectionReader, SectionReaders } from './sectionReader.ts';

/**
 * An item without a causal status keeps it undefined, and withStatus then shows its text without a
 * label. The assignee hint is copied as plain text and not looked up among the speakers; an empty
 * one becomes undefined.
 */
const mapContentItem = (
  item: FullContentItem,
  { textOf, evidence }: SectionReader,
): ContentItem => ({
  ...annotatedRecord({ text: textOf(item, 'text') }),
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
  // Keeps both the continuous text and the groups, since either can be empty: fullContentExcerpt
  // takes the text unless it is blank, and the groups otherwise. An unknown presentation stays
  // undefined instead of getting a default.
  fullContentTemplate: (template, reader) => ({
    kind: 'full_content',
    ...annotatedRecord({ content: reader.textOf(template, 'fullContent') }),
    groups: template.sections.map((group) => ({
      ...annotatedRecord({ title: reader.textOf(group, 'title') }),
      presentation: enumWord(SectionPresentation, group.presentation),
      items: group.items.map((item) => mapContentItem(item, reader)),
    })),
  }),

  topicsTemplate: ({ topics }, { textOf, evidence }) => ({
    kind: 'topics',
    topics: topics.map((topic) => ({
      ...annotatedRecord({ title: textOf(topic, 'title'), summary: textOf(topic, 'summary') }),
      sources: topic.sources.map(evidence),
    })),
  }),

  // Key points are matched with their annotations by place. If only the second one mentions a
  // speaker, its details are under 'key_points/1'.
  chaptersTemplate: ({ chapters }, { textOf, textsOf, evidence }) => ({
    kind: 'chapters',
    chapters: chapters.map((chapter) => ({
      ...annotatedRecord({
        title: textOf(chapter, 'title'),
        summary: textOf(chapter, 'summary'),
        key_points: textsOf(chapter.keyPoints, chapter.annotatedKeyPoints),
      }),
      sources: chapter.sources.map(evidence),
    })),
  }),

  // A quote has a single source, which may be missing, so it is checked before `evidence` reads
  // it. The speaker's name comes from the reference first and from the plain `speaker` text
  // second.
  quotesTemplate: ({ quotes }, { textOf, nameOf, evidence }) => ({
    kind: 'quotes',
    quotes: quotes.map((quote) => ({
      ...annotatedRecord({
        content: textOf(quote, 'content'),
        speaker: ifAny(nameOf(quote.speakerRef, quote.speaker)),
        context: ifAny(textOf(quote, 'context')),
      }),
      source: quote.source && evidence(quote.source),
    })),
  }),

  // There is no display name to fall back on here, so the name depends on the speaker reference
  // alone.
  speakersTemplate: ({ speakers }, { textOf, textsOf, nameOf, evidence }) => ({
    kind: 'speakers',
    speakers: speakers.map((each) => ({
      ...annotatedRecord({
        name: nameOf(each.speaker),
        summary: textOf(each, 'summary'),
        key_points: textsOf(each.keyPoints, each.annotatedKeyPoints),
      }),
      sources: each.sources.map(evidence),
    })),
  }),

  // Keeps open questions apart from answered ones: an open question has an undefined answer, while
  // one that was answered with an empty text has ''. Using ifAny here would make the two look the
  // same.
  questionsTemplate: ({ questions }, { textOf, evidence }) => ({
    kind: 'questions',
    questions: questions.map((question) => ({
      ...annotatedRecord({
        question: textOf(question, 'question'),
        answer:
          question.resolution.case === 'answered'
            ? textOf(question.resolution.value, 'answer')
            : { text: undefined },
      }),
      sources: question.sources.map(evidence),
    })),
  }),

  // The owner is optional and is found as for a risk: the linked speaker first, then the display
  // name. A decision without a reason or an owner has undefined there, but its title and content
  // are texts even when empty.
  decisionsTemplate: ({ decisions }, { textOf, nameOf, evidence }) => ({
    kind: 'decisions',
    decisions: decisions.map((decision) => ({
      ...annotatedRecord({
        title: textOf(decision, 'title'),
        content: textOf(decision, 'content'),
        reason: ifAny(textOf(decision, 'reason')),
        owner: ifAny(nameOf(decision.ownerSpeaker, decision.ownerDisplayName)),
      }),
      sources: decision.sources.map(evidence),
    })),
  }),
};
