/*
 * Serves links to moments: users create, list, change and revoke them, and anyone with the token
 * can read the content, get the recording or follow it live. The handlers work on one `Links`
 * object, which the invite texts and the stream use too. Requests from an owner look a link up by
 * user and token, while requests from a guest open it by token alone and then read the data of the
 * link's owner. Downloads carry a grant that is checked against the link again when the address is
 * used.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { toBuffer } from 'qrcode';
import { GetShareMiniProgramCodeResponseSchema } from '#schema/vorlane/sharing/v1/mini_program_code_pb.ts';
import {
  CreateShareRequestSchema,
  CreateShareResponseSchema,
  ListSharesRequestSchema,
  ListSharesResponseSchema,
  RevokeShareResponseSchema,
  UpdateShareRequestSchema,
  UpdateShareResponseSchema,
} from '#schema/vorlane/sharing/v1/share_link_pb.ts';
import { GetShareRecordingResponseSchema } from '#schema/vorlane/sharing/v1/share_recording_pb.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { shareReferralOf } from '../growth/referrals.ts';
import { recordingOf } from '../moments/playback.ts';
import { notAllowed } from '../projects/access.ts';
import { ownerForReading } from '../projects/momentAccess.ts';
import { followShare } from './followShare.ts';
import { inviteTexts } from './inviteTexts.ts';
import { hasRecording, Links } from './links.ts';
import { contentOf } from './sharedMoment.ts';

/** Handles requests for links with which people without an account can see a moment. */
export const shares: Controller = (context) => {
  const { state, objects, addresses } = context;
  const links = new Links(context);
  const pageOf = ({ headers }: ApiRequest, token: string) =>
    `http://${headers.host}/share/${token}`;

  /** A download address stops working when its link ends or no longer shares the recording. */
  objects.grants.set('share', (token) => {
    // `open` throws for a link that has been revoked. Here that has to mean no access, not a
    // failed request.
    try {
      return links.open(token).share.includeRecording;
    } catch {
      return false;
    }
  });

  function add(call: ApiRequest) {
    const { uid } = call;
    const { share, detail } = links.add(uid, read(CreateShareRequestSchema, call));
    const { token, expiresAt, includeRecording, contentMode } = share;
    return reply(CreateShareResponseSchema, {
      token,
      url: pageOf(call, token),
      expiresAt,
      includeRecording,
      recordingAvailable: includeRecording && hasRecording(context, { uid, detail }),
      referralSourceToken: shareReferralOf(state, uid),
      contentMode,
    });
  }

  function list(call: ApiRequest) {
    // Members of a project may read its meetings, but only the owner of a meeting may share it.
    if (ownerForReading(context, call.uid, call.params.id!) !== call.uid) throw notAllowed();
    const { page: pageRequest } = read(ListSharesRequestSchema, call);
    const { page, pageInfo } = cursorPage(links.of(call.uid, call.params.id!), pageRequest, 20);
    return reply(ListSharesResponseSchema, { items: page, page: pageInfo });
  }

  function change(call: ApiRequest) {
    const { uid, params } = call;
    const { includeRecording } = read(UpdateShareRequestSchema, call);
    // Opening the link stops the change if the link was revoked, and provides the detail that
    // `hasRecording` needs.
    const link = links.open(links.get(uid, params.token!).token);
    links.change(uid, params.token!, { includeRecording });
    // Uses the requested value, because `link` was read before the change.
    const recordingAvailable = includeRecording && hasRecording(context, link);
    return reply(UpdateShareResponseSchema, { includeRecording, recordingAvailable });
  }

  function revoke({ uid, params }: ApiRequest) {
    // Keeps the first time if the link was revoked before; the current time is only the default.
    const { revokedAt = timestampNow() } = links.get(uid, params.token!);
    links.change(uid, params.token!, { revokedAt });
    return reply(RevokeShareResponseSchema);
  }

  function show({ params }: ApiRequest) {
    // A guest needs no account, so the referral token below comes from the owner of the link.
    const link = links.open(params.token!);
    const { createdAt, expiresAt, inviteText, contentMode } = link.share;
    return reply(GetShareResponseSchema, {
      channel: link.asked.channel,
      createdAt,
      expiresAt,
      inviteText,
      contentMode,
      referralSourceToken: shareReferralOf(state, link.uid),
      ...contentOf(context, link),
    });
  }

  async function recording(call: ApiRequest) {
    const { uid, share, detail } = links.open(call.params.token!);
    // Replaces the caller's id with that of the link's owner, so that the recording is looked up
    // for the owner. The lookup is skipped if the recording isn't shared, and both cases end in
    // the same 404.
    const found = share.includeRecording
      ? await recordingOf(context, { ...call, uid }, detail)
      : undefined;
    if (!found) throw new HttpError(404, 'SHARE_RECORDING_NOT_FOUND', 'No recording is shared');
    const { uri, mimeType, durationSec } = found.asset;
    // The word before the token names the `share` grant registered above, so later changes to the
    // link also affect addresses that were handed out earlier.
    const { url, expiresAt } = addresses.forReading(call.headers.host!, uri, {
      grant: `share ${share.token}`,
    });
    return reply(GetShareRecordingResponseSchema, {
      downloadUrl: url,
      expiresAt,
      mimeType,
      durationSec,
    });
  }

  /** Returns an ordinary QR code for the page, because only WeChat can make codes that open a mini program. */
  async function miniProgramCode(call: ApiRequest) {
    const { token } = links.get(call.uid, call.params.token!);
    // The code holds the same kind of page address that `add` returns, in an image 480 pixels
    // wide.
    return reply(GetShareMiniProgramCodeResponseSchema, {
      imageData: await toBuffer(pageOf(call, token), { width: 480 }),
      mimeType: 'image/png',
      envVersion: 'develop',
    });
  }

  // The third value of a call tells who may make it: `anyone` for the routes that guests use,
  // `user` for those that act for an account.
  return {
    calls: [
      ['POST', '/shares', 'user', add],
      ['GET', '/moments/{id}/shares', 'user', list],
      ['GET', '/shares/{token}', 'anyone', show],
      ['PATCH', '/shares/{token}', 'user', change],
      ['DELETE', '/shares/{token}', 'user', revoke],
      ['GET', '/shares/{token}/recording', 'anyone', recording],
      ['GET', '/shares/{token}/miniprogram-code', 'user', miniProgramCode],
      ...inviteTexts(context, links),
    ],
    streams: [
      [
        '/ws/shares/{token}/events',
        'vorlane.v1.share-live-events',
        'anyone',
        (socket, { params }) => followShare(context, links, socket, params.token!),
      ],
    ],
  };
};
