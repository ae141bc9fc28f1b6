import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { GetProfileResponseSchema } from '#schema/vorlane/profile/v1/profile_pb.ts';
import { threadsOf } from '../assistant/threads.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { reply } from '../ground/messages.ts';

/** It takes the service that long to learn from what was said. */
const learningMs = 5000;

/** What the service has learned of the user: here nothing but how much was said. */
export const profile: Family = ({ state }) => {
  function get({ uid }: Asked) {
    const learned = threadsOf(state)
      .of(uid)
      .flatMap(({ messages }) => messages)
      .filter(({ createdAt }) => timestampMs(createdAt!) < Date.now() - learningMs);
    return reply(GetProfileResponseSchema, {
      profile: {},
      profileEtag: String(learned.length),
      generatedAt: timestampNow(),
    });
  }

  return { calls: [['GET', '/profile', 'user', get]] };
};
