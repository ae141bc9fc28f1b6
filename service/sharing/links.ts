import { randomBytes } from 'node:crypto';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  type CreateShareRequest,
  CreateShareRequestSchema,
  type OwnedShare,
  OwnedShareSchema,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { Collection } from '../core/collection.ts';
import { HttpError } from '../core/httpError.ts';
import { shortened } from '../core/shortened.ts';
import type { Store } from '../store.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';

/** A link that still works, with the moment to which it leads. */
export interface OpenLink {
  uid: number;
  /** The request with which the owner has created the link. */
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

/**
 * Returns the text that invites people to a moment. The text must not be empty, because a link without a text counts as
 * never sent.
 */
const invitationTo = ({ moment }: MomentDetailMessage) =>
  shortened(markdownPlainText(moment!.summary) || moment!.title, 120) || 'Vorlane';

/** Replaces the stored invitation text by one that fits the current version of the moment. */
const withInvitation = (share: OwnedShare, detail: MomentDetailMessage): OwnedShare =>
  share.inviteText ? { ...share, inviteText: invitationTo(detail) } : share;

/**
 * Stores links to moments for people without an account. Anybody who has the token can see the moment until the link
 * ends.
 */
export class Links {
  readonly #requests;
  readonly #shares;

  constructor(private readonly store: Store) {
    this.#requests = new Collection(store.state, 'share', CreateShareRequestSchema);
    this.#shares = new Collection(store.state, 'owned_share', OwnedShareSchema);
  }

  add(uid: number, request: CreateShareRequest) {
    const detail = this.store.collections.moments.get(uid, request.momentId);
    const token = randomBytes(18).toString('base64url');
    this.#requests.put(uid, token, request);
    const { expiresAt, includeRecording, contentMode } = request;
    const fields = { token, createdAt: timestampNow(), expiresAt, includeRecording, contentMode };
    return { detail, share: this.#shares.put(uid, token, create(OwnedShareSchema, fields)) };
  }

  /** Returns the owner's links to a moment, newest first. */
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

  /** Returns a link for any caller. Throws if the link has ended or its moment was deleted. */
  open(token: string): OpenLink {
    const uid = this.#shares.ownerOf(token) ?? this.#refuse();
    const share = this.#shares.get(uid, token);
    if (hasEnded(share)) throw new HttpError(410, 'SHARE_EXPIRED', 'The link has ended');
    const asked = this.#requests.get(uid, token);
    const detail = this.store.collections.moments.find(uid, asked.momentId) ?? this.#refuse();
    return { uid, asked, share: withInvitation(share, detail), detail };
  }

  /** Returns a link for any caller, or undefined if the link no longer works. */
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
