/*
 * Serves dictation over a socket, with two plain calls for its limits and for feedback. Each audio
 * frame advances the clock and goes to a speech detector, whose stretches of speech pick sample
 * sentences that are sent back as growing, unpolished text. On stop, the last stretch is closed
 * first, then the raw text, the polished words and the complete result follow in this order.
 * Sentences, clock and message numbers belong to one socket and end with it.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { WebSocket } from 'ws';
import {
  DictationCapabilitiesSchema,
  DictationScene,
} from '#schema/vorlane/recording/v1/dictation_capabilities_pb.ts';
import {
  DictationFeedbackSchema,
  SubmitDictationFeedbackResponseSchema,
} from '#schema/vorlane/recording/v1/dictation_feedback_pb.ts';
import {
  DictationClientMessageSchema,
  DictationServerMessageSchema,
} from '#schema/vorlane/recording/v1/dictation_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import { sampleLine } from '../sample/speech.ts';
import { receiptFor } from '../telemetry.ts';
import { SpeechDetector, wordsOf } from './speechDetector.ts';

type Event = MessageInitShape<typeof DictationServerMessageSchema>['event'];

/** Returns a sentence as it looks before it is polished: without capitals and punctuation. */
const unpolished = (text: string) => text.toLowerCase().replaceAll(/[.,?]/g, '');

/** Turns dictated sound into text. There is no speech recognition here, so sample sentences are used. */
export const dictation: Controller = () => {
  const capabilities = () =>
    reply(DictationCapabilitiesSchema, {
      maxDurationMs: 60_000,
      maxAudioFrameBytes: 64 * 1024,
      supportedScenes: [DictationScene.NOTE, DictationScene.QUERY],
      supportedEncodings: ['pcm_s16le'],
      refineAvailable: true,
    });

  function takeFeedback(call: ApiRequest) {
    const { eventContext } = read(DictationFeedbackSchema, call);
    const receipt = receiptFor(eventContext);
    return reply(SubmitDictationFeedbackResponseSchema, { receipt });
  }

  function open(socket: WebSocket) {
    const detector = new SpeechDetector();
    const sentences: string[] = [];
    let [sequence, sampleRate, heardMs] = [0n, 16_000, 0];

    // The number is raised before it is sent, so the first message has sequence 1.
    const send = (event: Event) =>
      sendSocketMessage(socket, DictationServerMessageSchema, {
        sequence: (sequence += 1n),
        event,
      });

    function take(speech: ReturnType<SpeechDetector['end']>) {
      if (!speech) return;
      // The count of finished sentences picks the sample. An unfinished stretch therefore keeps
      // its sentence while it grows, and the next sentence comes up only after this one is pushed.
      const { text } = sampleLine(sentences.length);
      if (speech.isOver) sentences.push(text);
      // A finished sentence is already in `sentences`, so adding its words here would show them
      // twice.
      const begun = speech.isOver ? [] : [wordsOf(text, speech)];
      const value = { text: unpolished([...sentences, ...begun].join(' ')) };
      send({ case: 'partial', value });
    }

    function finish() {
      // This may still add the last sentence, so it has to run before the texts are joined.
      take(detector.end());
      const refinedText = sentences.join(' ');
      const rawText = unpolished(refinedText);
      send({ case: 'rawFinal', value: { text: rawText } });
      // The lookbehind splits after each space and keeps it: 'This is' becomes 'This ' and 'is',
      // so the deltas add up to `refinedText` exactly.
      for (const word of refinedText.split(/(?<= )/)) {
        send({ case: 'refineDelta', value: { textDelta: word } });
      }
      const value = { rawText, refinedText, audioDurationMs: Math.round(heardMs) };
      send({ case: 'completed', value });
      socket.close(1000);
    }

    onSocketMessage(socket, DictationClientMessageSchema, ({ frame }) => {
      if (frame.case === 'start') sampleRate = frame.value.sampleRate;
      if (frame.case === 'audio') {
        // A sample has two bytes, hence 500 instead of 1000: 6400 bytes at 16000 Hz are 200 ms.
        // The sum comes before the detection, which needs the time at which the frame ends.
        heardMs += (frame.value.length * 500) / sampleRate;
        take(detector.detect(frame.value, sampleRate, heardMs));
      }
      if (frame.case === 'stop') finish();
      if (frame.case === 'cancel') socket.close(1000);
    });
  }

  return {
    calls: [
      ['GET', '/dictation/capabilities', 'user', capabilities],
      ['POST', '/dictation/feedback', 'user', takeFeedback],
    ],
    streams: [['/ws/dictation', 'vorlane.v1.dictation', 'user', open]],
  };
};
