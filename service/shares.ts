/*
 * Creates share links: each request is stored under a random token, and the answer contains the
 * address built from that token. The second route only acknowledges a report and stores nothing.
 */
import { randomBytes } from 'node:crypto';
import { RecordExternalShareResponseSchema } from '#schema/vorlane/growth/v1/settlement_pb.ts';
import {
  CreateShareRequestSchema,
  CreateShareResponseSchema,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import type { Family } from './ground/calls.ts';
import type { Asked } from './ground/asked.ts';
import { read, reply } from './ground/messages.ts';
import { Shelf } from './ground/shelf.ts';
import { isPlayable, recordingsAmong } from './upload/recording.ts';

/** Links to moments for people without an account. */
export const shares: Family = ({ state, shelves }) => {
  const links = new Shelf(state, 'share', CreateShareRequestSchema);

  function add(asked: Asked) {
    const { uid, headers } = asked;
    const wanted = read(CreateShareRequestSchema, asked);
    // The moment is looked up before anything is stored, so a lookup that throws leaves no link
    // behind.
    const { sources } = shelves.moments.get(uid, wanted.momentId);
    // 16 random bytes become 22 characters that need no escaping in a URL. The token is all that
    // the address contains.
    const token = randomBytes(16).toString('base64url');
    const { expiresAt, includeRecording, contentMode } = links.put(uid, token, wanted);
    return reply(CreateShareResponseSchema, {
      token,
      url: `http://${headers.host}/share/${token}`,
      expiresAt,
      includeRecording,
      recordingAvailable:
        includeRecording && recordingsAmong(shelves, uid, sources).some(isPlayable),
      contentMode,
    });
  }

  return {
    calls: [
      ['POST', '/shares', 'user', add],
      ['POST', '/growth/external-share', 'user', () => reply(RecordExternalShareResponseSchema)],
    ],
  };
};
