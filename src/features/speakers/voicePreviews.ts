import type {
  SpeakerVoicePreview as SpeakerVoicePreviewMessage,
  VoiceprintSamplePreview as VoiceprintSamplePreviewMessage,
} from '#schema/vorlane/voiceprint/v1/preview_pb.ts';
import { requirePart, timeOnDevice, toSafeInteger } from '#transport/calls/replyChecks.ts';
import type { HttpAnswer } from '#transport/http/httpRequest.ts';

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

const parsePreview = (
  {
    downloadUrl,
    expiresAt,
    durationMs,
  }: VoiceprintSamplePreviewMessage | SpeakerVoicePreviewMessage,
  name: string,
  answer: Pick<HttpAnswer, 'headers'>,
): VoicePreview => ({
  download_url: requirePart(downloadUrl, `${name} download_url`),
  expires_at: timeOnDevice(expiresAt, answer),
  duration_ms: toSafeInteger(durationMs, `${name} duration_ms`),
});

export const parseVoiceprintSamplePreview = (
  preview: VoiceprintSamplePreviewMessage,
  answer: Pick<HttpAnswer, 'headers'>,
): VoiceprintSamplePreview => ({
  ...parsePreview(preview, 'voiceprint sample preview', answer),
  mime_type: preview.mimeType || undefined,
});

export const parseSpeakerVoicePreview = (
  preview: SpeakerVoicePreviewMessage,
  answer: Pick<HttpAnswer, 'headers'>,
): SpeakerVoicePreview => ({
  ...parsePreview(preview, 'speaker preview', answer),
  sample_text: preview.sampleText || undefined,
});
