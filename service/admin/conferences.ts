/*
 * Lets administrators list, create and update conferences that belong to other users. Each
 * conference is stored under its organizer's user id, while `helpers` keeps the ids of its
 * additional administrators separately, by conference id. Both writing handlers check every user
 * id first, then store the conference, then the helpers, and then write to the audit log. All
 * replies go through `shown`, which joins the conference with the account details of these people.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  AdminCreateConferenceRequestSchema,
  AdminCreateConferenceResponseSchema,
  type AdminCreateConferenceRequest,
  AdminListConferencesResponseSchema,
  AdminUpdateConferenceRequestSchema,
  AdminUpdateConferenceResponseSchema,
  type AdminConferenceSchema,
} from '#schema/vorlane/conference/v1/admin_pb.ts';
import { type Conference, ConferenceStatus } from '#schema/vorlane/conference/v1/conference_pb.ts';
import { addConference } from '../conferences/addConference.ts';
import { endPublicPartsOfFormerOrganizers } from '../conferences/onAir.ts';
import { helpersOf } from '../conferences/organizerAccess.ts';
import { presentConference, wantedPage } from '../conferences/conferenceViews.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { expectEtag, withChanges } from '../core/etags.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { accountsOf, subjectOf } from '../signin/accounts.ts';
import { Administrators } from './administrators.ts';

/** Handles administrators' requests for the conferences of all organizers. */
export const adminConferences: Controller = (context) => {
  const { state, collections } = context;
  const administrators = new Administrators(state);
  const helpers = helpersOf(context);

  // Serves both as lookup and as check: callers that ignore the result still rely on the 400 for
  // an unknown id.
  function userOf(id: bigint | number) {
    const account = accountsOf(state).get(id);
    if (!account) throw new HttpError(400, 'ACCOUNT_NOT_FOUND', 'There is no such user');
    return account;
  }

  // `uid` is the organizer, not the calling administrator, and the conference is presented with
  // the organizer's view.
  function shown(uid: number, item: Conference): MessageInitShape<typeof AdminConferenceSchema> {
    const organizer = userOf(uid);
    return {
      conference: presentConference(context, uid, item, 'organizer'),
      organizerUserId: BigInt(uid),
      organizerEmail: subjectOf(organizer, 'email'),
      organizerPhone: subjectOf(organizer, 'phone'),
      // Skip administrators who have deleted their accounts.
      additionalAdministrators: (helpers.get(item.conferenceId) ?? [])
        .flatMap((id) => accountsOf(state).get(id) ?? [])
        .map((account) => ({
          userId: BigInt(account.id),
          username: account.username,
          email: subjectOf(account, 'email'),
          phone: subjectOf(account, 'phone'),
        })),
    };
  }

  // Names the fields one by one, so that the organizer, the etag and the additional administrators
  // in a request don't end up in the stored conference. A new editable field has to be added here
  // to reach both `make` and `update`.
  const aboutConference = (request: Omit<AdminCreateConferenceRequest, '$typeName'>) => ({
    name: request.name,
    slug: request.slug,
    description: request.description,
    location: request.location,
    timeZone: request.timeZone,
    startsOn: request.startsOn,
    endsOn: request.endsOn,
    organizerDisplayName: request.organizerDisplayName,
    coverImageUrl: request.coverImageUrl,
    websiteUrl: request.websiteUrl,
  });

  function list(call: ApiRequest) {
    const { page, pageInfo } = cursorPage(collections.conferences.all(), wantedPage(call));
    // Only the conferences on the wanted page are joined with accounts.
    const conferences = page.map(({ uid, item }) => shown(uid, item));
    return reply(AdminListConferencesResponseSchema, { conferences, pageInfo });
  }

  function make(call: ApiRequest) {
    const request = read(AdminCreateConferenceRequestSchema, call);
    // Turns the `bigint` of the request into the number under which the account is stored.
    const uid = userOf(request.organizerUserId).id;
    const userIds = request.additionalAdministrators?.userIds.map(Number) ?? [];
    // Has to come before `addConference`: an unknown id then fails the request while nothing has
    // been stored.
    userIds.forEach(userOf);
    // A new conference begins as a draft, whatever the request says. Publishing takes a later
    // update.
    const status = ConferenceStatus.DRAFT;
    const conference = addConference(context, uid, { ...aboutConference(request), status });
    helpers.put(conference.conferenceId, userIds);
    administrators.note(call.uid, uid, 'conference.create', String(conference.conferenceId));
    return reply(AdminCreateConferenceResponseSchema, { conference: shown(uid, conference) });
  }

  function update(call: ApiRequest) {
    const request = read(AdminUpdateConferenceRequestSchema, call);
    const id = call.params.id!;
    // An id without an owner is looked up under user 0.
    const uid = collections.conferences.ownerOf(id) ?? 0;
    const current = collections.conferences.get(uid, id);
    expectEtag(current, request.expectedEtag, 'CONFERENCE_CHANGED');
    // The organizer can't be changed, because the organizer owns the sessions and recordings of the conference.
    if (request.organizerUserId !== BigInt(uid) || request.slug !== current.slug)
      throw new HttpError(
        400,
        'CONFERENCE_FIXED',
        'The organizer and the address of a conference cannot change',
      );
    // A request without this field counts as an empty list. As the list is replaced as a whole, an
    // update has to name everyone who should remain: with 4 and 7 stored, sending only 7 removes
    // 4.
    const userIds = request.additionalAdministrators?.userIds.map(Number) ?? [];
    userIds.forEach(userOf);
    // The unspecified status is 0, so a request that names no status keeps the current one.
    const status = request.status || current.status;
    const changed = withChanges(current, { ...aboutConference(request), status });
    collections.conferences.put(uid, id, changed);
    helpers.put(id, userIds);
    // Runs after the new list is stored. The organizer is never in `userIds` as a matter of
    // course, so `uid` is added, or the organizer would count as a former one.
    endPublicPartsOfFormerOrganizers(context, uid, current.conferenceId, [uid, ...userIds]);
    administrators.note(call.uid, uid, 'conference.update', id);
    return reply(AdminUpdateConferenceResponseSchema, { conference: shown(uid, changed) });
  }

  return {
    calls: [
      administrators.guard(['GET', '/admin/conferences', 'user', list], 'conference.manage'),
      administrators.guard(['POST', '/admin/conferences', 'user', make], 'conference.manage'),
      administrators.guard(
        ['POST', '/admin/conferences/{id}:update', 'user', update],
        'conference.manage',
      ),
    ],
  };
};
