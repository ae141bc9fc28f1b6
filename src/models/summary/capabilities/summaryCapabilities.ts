/*
 * Copies the capabilities from the service's message into a plain record with snake case names.
 * Flags and limits keep their values, except that a language limit of 0 becomes undefined.
 */
import type { SummaryCapabilities as SummaryCapabilitiesMessage } from '#schema/agent/summary/v1/capabilities_pb.ts';

/** The service's functions for transcripts and summaries, with their limits. */
export interface SummaryCapabilities {
  transcript_translation_supported: boolean;
  supported_output_languages: string[];
  /**
   * Undefined if the service sent 0 or nothing, so code that compares with this limit must handle
   * its absence.
   */
  max_output_languages?: number;
  transcript_editing_supported: boolean;
  live_summary_supported: boolean;
  live_summary_blocks_supported: boolean;
  inline_edit_supported: boolean;
  /**
   * Unlike `max_output_languages`, this limit and the next are passed on unchanged, so a 0 stays
   * 0.
   */
  max_transcript_segments: number;
  max_transcript_segments_per_page: number;
}

/**
 * The list of languages isn't copied: the record shares the array with the message, and a change
 * to one shows in the other.
 */
export const parseSummaryCapabilities = (
  capabilities: SummaryCapabilitiesMessage,
): SummaryCapabilities => ({
  transcript_translation_supported: capabilities.transcriptTranslationSupported,
  supported_output_languages: capabilities.supportedOutputLanguages,
  max_output_languages: capabilities.maxOutputLanguages || undefined,
  transcript_editing_supported: capabilities.transcriptEditingSupported,
  live_summary_supported: capabilities.liveSummarySupported,
  live_summary_blocks_supported: capabilities.liveSummaryBlocksSupported,
  inline_edit_supported: capabilities.inlineEditSupported,
  max_transcript_segments: capabilities.maxTranscriptSegments,
  max_transcript_segments_per_page: capabilities.maxTranscriptSegmentsPerPage,
});
