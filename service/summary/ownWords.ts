import { SummarizeTemplateSchema, TemplateOrigin } from '#schema/agent/summary/v1/document_pb.ts';
import { toJson } from '#schema/runtime.ts';
import type { Collections } from '../collections.ts';
import { documentKeys } from './results.ts';

const isChoice = (text: string) => /^[A-Z]+(_[A-Z\d]+)+$/.test(text);

/** What people have written into the summary of a run: all else in it was said. */
export function ownWords({ runs, documents }: Collections, uid: number, runId: string): string[] {
  const run = runs.find(uid, runId);
  const keys = run?.documentRevision ? documentKeys(run) : [];
  const sections = keys.flatMap((key) => documents.find(uid, key)?.templates ?? []);
  const words: string[] = [];
  for (const section of sections.filter(({ origin }) => origin === TemplateOrigin.USER_EDITED))
    JSON.stringify(toJson(SummarizeTemplateSchema, section), (name, value: unknown) => {
      if (typeof value === 'string' && !name.endsWith('Id') && !isChoice(value)) words.push(value);
      return value;
    });
  return words;
}
