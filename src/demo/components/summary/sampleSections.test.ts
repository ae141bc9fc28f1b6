/*
 * Guards which fields the edit form offers for each kind of section. Every sample is read from
 * JSON into a message, its form fields are flattened to names, and the names are compared with a
 * fixed list. A new sample section therefore needs an entry here, too.
 */
import { expect, test } from 'vitest';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { fromJson } from '#schema/runtime.ts';
import type { TemplateFormField } from '#features/summary/edit/form/formField.ts';
import { templateFormFields } from '#features/summary/edit/form/templateFields.ts';
import { sampleSections } from './sampleSections.ts';

/**
 * Walks depth first, so a field comes directly before its children; a field without children adds
 * just its own name.
 */
const namesOf = (fields: readonly TemplateFormField[]): string[] =>
  fields.flatMap(({ name, children = [] }) => [name, ...namesOf(children)]);

/** Returns the names of all fields in the form of a section, each once. */
function offeredIn(section: object): string {
  // The set keeps the first place of a repeated name, so the result doesn't tell at which levels a
  // name occurs.
  const fields = templateFormFields(fromJson(SummarizeTemplateSchema, section));
  return [...new Set(namesOf(fields))].join(' ');
}

// The order of the kinds doesn't matter, but the order of names within a string does. Template ids
// must be unique, or a later section would replace an earlier one.
test('the form of each kind of section offers everything that the user may change', () =>
  expect(
    Object.fromEntries(sampleSections.map((each) => [each.templateId, offeredIn(each)])),
  ).toEqual({
    overview: 'title objective startedAt durationMs participants displayName role attendanceStatus',
    tasks: 'title tasks content assigneeDisplayName dueAt status',
    decisions: 'title decisions content reason ownerDisplayName',
    full: 'title sections items text type assigneeHint',
    risks: 'title items type description severity impact mitigation ownerDisplayName dueAt status',
    conflicts:
      'title conflicts type description positions speaker displayName position rationale resolution status',
    mindmap: 'title root content children',
    flowchart: 'title nodes content type edges label',
    topics: 'title topics summary',
    chapters: 'title chapters summary keyPoints',
    timeline: 'title events occurredAt content timeText',
    table: 'title columns rows cells cell',
    quotes: 'title quotes content speaker context',
    speakers: 'title speakers speaker displayName summary keyPoints',
    questions: 'title questions question answered answer',
    knowledge: 'title knowledgePoints definition explanation',
    examples: 'title examples context explanationSteps takeaway',
    practice:
      'title items type question options content choiceAnswer correctOptionIds explanation difficulty textAnswer answer',
  }));
