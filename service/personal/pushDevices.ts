import { createHash } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ListPushDevicesResponseSchema,
  PushDeviceSchema,
  RegisterPushDeviceRequestSchema,
  UpdatePushPreferencesRequestSchema,
} from '#schema/vorlane/operations/v1/push_device_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';

export const pushDevicesOf = (state: State) => new Shelf(state, 'push_device', PushDeviceSchema);

/** Phones that want notifications. Nothing here can send them any. */
export const pushDevices: Family = ({ state }) => {
  const shelf = pushDevicesOf(state);

  const list = ({ uid }: Asked) => reply(ListPushDevicesResponseSchema, { devices: shelf.of(uid) });

  function register(asked: Asked) {
    const { deviceToken, $typeName: _, ...wanted } = read(RegisterPushDeviceRequestSchema, asked);
    const deviceId = createHash('sha256').update(deviceToken).digest('hex');
    // A phone tells its news to whoever has signed in there last.
    const former = shelf.ownerOf(deviceId);
    if (former !== undefined && former !== asked.uid) shelf.delete(former, deviceId);
    const now = timestampNow();
    const device = create(PushDeviceSchema, {
      ...wanted,
      deviceId,
      announcementEnabled: wanted.announcementEnabled ?? true,
      summaryCompletedEnabled: wanted.summaryCompletedEnabled ?? true,
      routineResultEnabled: wanted.routineResultEnabled ?? true,
      registeredAt: shelf.find(asked.uid, deviceId)?.registeredAt ?? now,
      updatedAt: now,
    });
    return reply(PushDeviceSchema, shelf.put(asked.uid, deviceId, device));
  }

  function change(asked: Asked) {
    const wanted = read(UpdatePushPreferencesRequestSchema, asked);
    const current = shelf.get(asked.uid, asked.params.id!);
    const device = {
      ...current,
      scheduleReminderEnabled: wanted.scheduleReminderEnabled,
      announcementEnabled: wanted.announcementEnabled ?? current.announcementEnabled,
      summaryCompletedEnabled: wanted.summaryCompletedEnabled ?? current.summaryCompletedEnabled,
      routineResultEnabled: wanted.routineResultEnabled ?? current.routineResultEnabled,
      updatedAt: timestampNow(),
    };
    return reply(PushDeviceSchema, shelf.put(asked.uid, current.deviceId, device));
  }

  function remove({ uid, params }: Asked) {
    shelf.get(uid, params.id!);
    shelf.delete(uid, params.id!);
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
