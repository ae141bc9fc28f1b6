/*
 * Translates between the snake_case records of the dictation code and the protobuf messages of the
 * service. One call asks what the service supports, and the other posts feedback. Both name the
 * schema of the reply and a `read` function that turns the reply into the result. Scenes are words
 * in the records, but enum values in the messages.
 */
import { enumValue, enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  DictationCapabilitiesSchema,
  DictationScene,
} from '#schema/vorlane/recording/v1/dictation_capabilities_pb.ts';
import {
  DictationFeedbackSchema,
  SubmitDictationFeedbackResponseSchema,
} from '#schema/vorlane/recording/v1/dictation_feedback_pb.ts';
import { apiCall, messageBody } from '#transport/calls/apiCall.ts';
import { newBehaviorEventContext, toBehaviorReceipt } from '#transport/telemetry/behaviorEvents.ts';

/** Purpose of the dictated text, such as "note". */
export type DictationSceneName = WordOf<typeof DictationScene>;

/**
 * `canDictate` needs a match in both lists, and the button takes the duration of its ring from
 * `max_duration_ms`.
 */
export interface DictationCapabilitiesRecord {
  supported_scenes: DictationSceneName[];
  /** For example "pcm_s16le". */
  supported_encodings: string[];
  max_audio_frame_bytes: number;
  max_duration_ms: number;
}

/** Report on a dictation: whether the user went back to the exact words, and how long each step took. */
export interface DictationFeedbackInput {
  session_id: string;
  scene: DictationSceneName;
  reverted_to_raw: boolean;
  edit_distance: number;
  metrics: {
    first_partial_ms: number;
    raw_final_ms: number;
    first_refine_token_ms: number;
    e2e_ms: number;
  };
}

export const getDictationCapabilities = () =>
  apiCall('GET', '/dictation/capabilities', {
    reply: DictationCapabilitiesSchema,
    // A scene without a known word is left out, because `flatMap` drops the empty array. Two
    // scenes of which one is unknown give a list of one.
    read: (capabilities): DictationCapabilitiesRecord => ({
      supported_scenes: capabilities.supportedScenes.flatMap(
        (scene) => enumWord(DictationScene, scene) ?? [],
      ),
      supported_encodings: capabilities.supportedEncodings,
      max_audio_frame_bytes: capabilities.maxAudioFrameBytes,
      max_duration_ms: capabilities.maxDurationMs,
    }),
  });

/**
 * `metrics` is taken out of the input because it becomes a nested message. Each submission gets an
 * event context of its own.
 */
export const submitDictationFeedback = ({ metrics, ...feedback }: DictationFeedbackInput) =>
  apiCall('POST', '/dictation/feedback', {
    body: messageBody(DictationFeedbackSchema, {
      sessionId: feedback.session_id,
      scene: enumValue(DictationScene, feedback.scene),
      revertedToRaw: feedback.reverted_to_raw,
      editDistance: feedback.edit_distance,
      metrics: {
        firstPartialMs: metrics.first_partial_ms,
        rawFinalMs: metrics.raw_final_ms,
        firstRefineTokenMs: metrics.first_refine_token_ms,
        e2eMs: metrics.e2e_ms,
      },
      eventContext: newBehaviorEventContext(),
    }),
    reply: SubmitDictationFeedbackResponseSchema,
    // Callers get only the converted receipt, not the whole reply.
    read: ({ receipt }) => toBehaviorReceipt(receipt),
  });
