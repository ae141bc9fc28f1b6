import { timestampMs } from '@bufbuild/protobuf/wkt';
import { formatDateTimeHere } from '#i18n/dates.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { shownTexts } from '#i18n/tables.ts';
import { t } from '#i18n/texts.ts';
import { exportFileName } from '#models/export/exportFileName.ts';
import { summaryMarkdown } from '#models/export/summaryMarkdown.ts';
import { transcriptMarkdown } from '#models/export/transcriptMarkdown.ts';
import { parseMoment, parseMomentSource } from '#models/moments/moment.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { mapSummaryDocument } from '#models/summary/document.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { mapEditableTranscript } from '#models/transcripts/editableTranscript.ts';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { MomentTranscript } from '#schema/agent/summary/v1/transcript_pb.ts';
import { type MomentDetailMessage, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { ExportContentType } from '#schema/vorlane/summary/v1/export_pb.ts';
import { type Collections, documentIdOf, runIdOf } from '../../collections.ts';
import '../../core/clientTexts.ts';
import { languageFor } from '../../core/language.ts';
import type { ApiRequest } from '../../core/routeTypes.ts';
import { withCorrections } from '../results.ts';

/** Text of a moment, from which a file is written. */
export interface ExportedText {
  language: LanguageCode;
  /** Text for a Markdown file. */
  markdown: string;
  /** Text for all other formats, which have their own drawings and styles. */
  paperMarkdown: string;
  flowcharts: SummarySection<'flowchart'>[];
}

const languageOf = ({ headers }: ApiRequest) => languageFor(headers['accept-language']);

/**
 * Returns the result of `work`, during which the client's texts have the given language, or its dates the given time
 * zone. All requests share these settings, so `work` must not wait for anything.
 */
export function withTextSetting<Result>(
  setting: { language: LanguageCode } | { timeZone: string },
  work: () => Result,
): Result {
  const before = shownTexts.getState();
  shownTexts.setState(setting);
  try {
    return work();
  } finally {
    shownTexts.setState(before, true);
  }
}

/** Returns the name of the file for a moment, without its extension. */
export function filenameOf(
  call: ApiRequest,
  { moment, sources }: MomentDetailMessage,
  contentType: ExportContentType,
): string {
  const name = exportFileName(moment!.title);
  if (contentType !== ExportContentType.TRANSCRIPT) return name;
  const detail = { moment: parseMoment(moment!), sources: sources.map(parseMomentSource) };
  const tab = isTextSourcedDetail(detail) ? 'detail.textTab' : 'detail.transcriptTab';
  return withTextSetting({ language: languageOf(call) }, () => `${name} – ${t(tab)}`);
}

export const summaryText = (
  language: LanguageCode,
  moment: { title: string; summary: string },
  document: SummarizeDocument,
  speakerMap?: RunSpeakerMap,
): ExportedText =>
  withTextSetting({ language }, () => {
    const summary_document = mapSummaryDocument(document, speakerMap);
    return {
      language,
      markdown: summaryMarkdown({ moment, summary_document }),
      paperMarkdown: summaryMarkdown({ moment, summary_document }, 'word'),
      flowcharts: summary_document.sections.filter((section) => section.kind === 'flowchart'),
    };
  });

const transcriptText = (
  language: LanguageCode,
  { moment, sources }: MomentDetailMessage,
  transcript?: MomentTranscript,
  speakerMap?: RunSpeakerMap,
): ExportedText =>
  withTextSetting({ language }, () => {
    const markdown = transcriptMarkdown({
      moment: parseMoment(moment!),
      sources: sources.map(parseMomentSource),
      editable_transcript: transcript && mapEditableTranscript(transcript, speakerMap),
    });
    return { language, markdown, paperMarkdown: markdown, flowcharts: [] };
  });

/** Returns the transcript or summary of a moment as text, in the language of the request. */
export function exportedTextOf(
  collections: Collections,
  call: ApiRequest,
  momentId: bigint,
  contentType: ExportContentType,
): ExportedText {
  const { uid } = call;
  const language = languageOf(call);
  const detail = collections.moments.get(uid, momentId);
  const moment = detail.moment!;
  const speakerMap = collections.speakerMaps.find(uid, runIdOf(momentId));
  if (contentType === ExportContentType.TRANSCRIPT) {
    // A written note can be exported before the service has made a transcript of it.
    const isWritten = detail.sources.some(({ text }) => text);
    const transcript = collections.transcripts[isWritten ? 'find' : 'get'](uid, momentId);
    return transcriptText(language, detail, transcript, speakerMap);
  }
  const stored = collections.documents.get(uid, documentIdOf(momentId));
  const document = withCorrections(collections, uid, stored);
  const text = summaryText(language, moment, document, speakerMap);
  // The text of an imported recording contains no date, because `occurredAt` is only the time of the import.
  if (moment.type === MomentType.FILE) return text;
  // The time includes the time zone, because readers of the file may live in another one.
  const time = withTextSetting({ language }, () =>
    formatDateTimeHere(timestampMs(moment.occurredAt!)),
  );
  // The title is the first line.
  const withTime = (markdown: string) => markdown.replace('\n', `\n\n${time}\n`);
  return {
    ...text,
    markdown: withTime(text.markdown),
    paperMarkdown: withTime(text.paperMarkdown),
  };
}
