/*
 * Registers users' phones and stores which kinds of notification each one wants. A device id is
 * derived from the phone's token, and clients use that id in the path to change or remove a phone.
 * All handlers share one collection, in which `register` takes a phone away from its former user
 * before it stores it for the new one.
 */
import { createHash } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ListPushDevicesResponseSchema,
  PushDeviceSchema,
  RegisterPushDeviceRequestSchema,
  UpdatePushPreferencesRequestSchema,
} from '#schema/vorlane/operations/v1/push_device_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

export const pushDevicesOf = (state: State) =>
  new Collection(state, 'push_device', PushDeviceSchema);

/** Handles requests for phones on which users want notifications. This service doesn't send any. */
export const pushDevices: Controller = ({ state }) => {
  const collection = pushDevicesOf(state);

  const list = ({ uid }: ApiRequest) =>
    reply(ListPushDevicesResponseSchema, { devices: collection.of(uid) });

  function register(call: ApiRequest) {
    // Takes out the token and the type name of the request, so that only the remaining fields are
    // copied into the device. The token is used for nothing but the hash below.
    const { deviceToken, $typeName: _, ...wanted } = read(RegisterPushDeviceRequestSchema, call);
    // The same token always gives the same 64 hex digits, so registering a phone again overwrites
    // its record instead of adding a second one.
    const deviceId = createHash('sha256').update(deviceToken).digest('hex');
    // A phone gets notifications only for the user who has signed in there last.
    const former = collection.ownerOf(deviceId);
    // Skipped if the caller already has the device, because its `registeredAt` is still needed
    // below.
    if (former !== undefined && former !== call.uid) collection.delete(former, deviceId);
    const now = timestampNow();
    // An absent preference becomes true, but an explicit false stays false, which is why this uses
    // `??`. A repeated registration keeps `registeredAt` and renews only `updatedAt`.
    const device = create(PushDeviceSchema, {
      ...wanted,
      deviceId,
      announcementEnabled: wanted.announcementEnabled ?? true,
      summaryCompletedEnabled: wanted.summaryCompletedEnabled ?? true,
      routineResultEnabled: wanted.routineResultEnabled ?? true,
      registeredAt: collection.find(call.uid, deviceId)?.registeredAt ?? now,
      updatedAt: now,
    });
    return reply(PushDeviceSchema, collection.put(call.uid, deviceId, device));
  }

  // `scheduleReminderEnabled` is taken from the request as it is, while the other three
  // preferences keep their stored value if they are absent.
  function change(call: ApiRequest) {
    const preferences = read(UpdatePushPreferencesRequestSchema, call);
    const current = collection.get(call.uid, call.params.id!);
    const device = {
      ...current,
      scheduleReminderEnabled: preferences.scheduleReminderEnabled,
      announcementEnabled: preferences.announcementEnabled ?? current.announcementEnabled,
      summaryCompletedEnabled:
        preferences.summaryCompletedEnabled ?? current.summaryCompletedEnabled,
      routineResultEnabled: preferences.routineResultEnabled ?? current.routineResultEnabled,
      updatedAt: timestampNow(),
    };
    return reply(PushDeviceSchema, collection.put(call.uid, current.deviceId, device));
  }

  function remove({ uid, params }: ApiRequest) {
    collection.get(uid, params.id!);
    collection.delete(uid, params.id!);
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/push/devices', 'user', list],
      ['POST', '/push/devices', 'user', register],
      ['PATCH', '/push/devices/{id}/preferences', 'user', change],
      ['DELETE', '/push/devices/{id}', 'user', remove],
    ],
  };
};
