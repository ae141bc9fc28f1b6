import { randomBytes } from 'node:crypto';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  type CreateShareRequest,
  CreateShareRequestSchema,
  type OwnedShare,
  OwnedShareSchema,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { HttpError } from '../core/httpError.ts';
import { Collection } from '../core/collection.ts';
import type { Store } from '../store.ts';
import { shortened } from '../summary/shortened.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';

/** A link that can be followed, with what it leads to. */
export interface OpenLink {
  uid: number;
  /** What the owner asked for when the link was made. */
  asked: CreateShareRequest;
  share: OwnedShare;
  detail: MomentDetailMessage;
}

export const hasRecording = (
  { collections }: Store,
  { uid, detail }: Pick<OpenLink, 'uid' | 'detail'>,
) => recordingsAmong(collections, uid, detail.sources).some(isPlayable);

const hasEnded = ({ revokedAt, expiresAt }: OwnedShare) =>
  revokedAt !== undefined || (expiresAt !== undefined && timestampMs(expiresAt) <= Date.now());

/** What invites to a moment. It is never empty, as links that were sent to people are told by it. */
const invitationTo = ({ moment }: MomentDetailMessage) =>
  shortened(markdownPlainText(moment!.summary) || moment!.title, 120) || 'Vorlane';

/** Of an invitation, only that there is one is stored: it says what its moment says now. */
const withInvitation = (share: OwnedShare, detail: MomentDetailMessage): OwnedShare =>
  share.inviteText ? { ...share, inviteText: invitationTo(detail) } : share;

/** Links to moments for people without an account. Whoever holds a token may see what it leads to, until it ends. */
export class Links {
  readonly #requests;
  readonly #shares;

  constructor(private readonly store: Store) {
    this.#requests = new Collection(store.state, 'share', CreateShareRequestSchema);
    this.#shares = new Collection(store.state, 'owned_share', OwnedShareSchema);
  }

  add(uid: number, asked: CreateShareRequest) {
    const detail = this.store.collections.moments.get(uid, asked.momentId);
    const token = randomBytes(18).toString('base64url');
    this.#requests.put(uid, token, asked);
    const { expiresAt, includeRecording, contentMode } = asked;
    const about = { token, createdAt: timestampNow(), expiresAt, includeRecording, contentMode };
    return { detail, share: this.#shares.put(uid, token, create(OwnedShareSchema, about)) };
  }

  /** Those of the owner that lead to the moment, the newest first. */
  of(uid: number, momentId: string) {
    const detail = this.store.collections.moments.get(uid, momentId);
    return this.#shares
      .of(uid)
      .filter(({ token }) => this.#requests.find(uid, token)?.momentId === detail.moment!.id)
      .map((share) => withInvitation(share, detail))
      .reverse();
  }

  get(uid: number, token: string) {
    return this.#shares.get(uid, token);
  }

  change(uid: number, token: string, changes: Partial<OwnedShare>) {
    return this.#shares.put(uid, token, { ...this.get(uid, token), ...changes });
  }

  /** For anybody. Refuses a link that has ended, or whose moment has been deleted. */
  open(token: string): OpenLink {
    const uid = this.#shares.ownerOf(token) ?? this.#refuse();
    const share = this.#shares.get(uid, token);
    if (hasEnded(share)) throw new HttpError(410, 'SHARE_EXPIRED', 'The link has ended');
    const asked = this.#requests.get(uid, token);
    const detail = this.store.collections.moments.find(uid, asked.momentId) ?? this.#refuse();
    return { uid, asked, share: withInvitation(share, detail), detail };
  }

  /** The same, with nothing for a link that leads nowhere any more. */
  find(token: string): OpenLink | undefined {
    try {
      return this.open(token);
    } catch (failure) {
      if (failure instanceof HttpError) return undefined;
      throw failure;
    }
  }

  #refuse(): never {
    throw new HttpError(404, 'SHARE_NOT_FOUND', 'There is no such link');
  }
}
