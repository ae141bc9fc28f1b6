/*
 * Turns decoded preview messages into plain objects with snake_case fields. Both exported parsers
 * leave the shared fields to `parsePreview`, and then add the one optional text that only their
 * kind of preview has.
 */
import type {
  SpeakerVoicePreview as SpeakerVoicePreviewMessage,
  VoiceprintSamplePreview as VoiceprintSamplePreviewMessage,
} from '#schema/vorlane/voiceprint/v1/preview_pb.ts';
import { requirePart, timeOnDevice, toSafeInteger } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';

/** Short clip of a voice. The download URL expires. */
interface VoicePreview {
  download_url: string;
  expires_at?: string;
  duration_ms: number;
}

export interface VoiceprintSamplePreview extends VoicePreview {
  mime_type?: string;
}

export interface SpeakerVoicePreview extends VoicePreview {
  /** Text that the speaker says in the clip. */
  sample_text?: string;
}

/**
 * A missing download URL is an error rather than an empty field. `name` begins the field label in
 * the error, so that a failed sample preview can be told from a failed speaker preview. The
 * response is needed only to convert the expiry time.
 */
const parsePreview = (
  {
    downloadUrl,
    expiresAt,
    durationMs,
  }: VoiceprintSamplePreviewMessage | SpeakerVoicePreviewMessage,
  name: string,
  response: Pick<HttpResponse, 'headers'>,
): VoicePreview => ({
  download_url: requirePart(downloadUrl, `${name} download_url`),
  expires_at: timeOnDevice(expiresAt, response),
  duration_ms: toSafeInteger(durationMs, `${name} duration_ms`),
});

/**
 * An empty MIME type becomes undefined because of `||`; `??` would keep the empty string.
 */
export const parseVoiceprintSamplePreview = (
  preview: VoiceprintSamplePreviewMessage,
  response: Pick<HttpResponse, 'headers'>,
): VoiceprintSamplePreview => ({
  ...parsePreview(preview, 'voiceprint sample preview', response),
  mime_type: preview.mimeType || undefined,
});

export const parseSpeakerVoicePreview = (
  preview: SpeakerVoicePreviewMessage,
  response: Pick<HttpResponse, 'headers'>,
): SpeakerVoicePreview => ({
  ...parsePreview(preview, 'speaker preview', response),
  sample_text: preview.sampleText || undefined,
});
