/*
 * Keeps the record of which members' computers hold a folder of a project, and the live sockets to
 * those computers. The HTTP calls create, delete and update records in one table, and usage is
 * worked out from the reports stored there. A socket counts as a connection only after its hello
 * frame, which is checked against the same table, so a computer has to be registered for a project
 * before it can serve it. Deleting a record also revokes the project on open connections, which
 * keeps table and sockets in step.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { WebSocket } from 'ws';
import type { ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  RegisterDeviceBindingRequestSchema,
  ReportLocalIndexRequestSchema,
} from '#schema/vorlane/project/v1/device_binding_pb.ts';
import {
  DeviceClientFrameSchema,
  DeviceServerFrameSchema,
  type DeviceHello,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { DeviceBindingSchema, ProjectUsageSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { onSocketMessage, sendSocketMessage } from '../core/socketMessages.ts';
import type { State } from '../core/state.ts';
import type { Store } from '../store.ts';
import { findProject, mayEdit, notAllowed, type OpenProject, askedProject } from './access.ts';
import { DeviceConnection, type ServerFrame } from './deviceConnections.ts';
import { projectSnapshot } from './snapshot.ts';

/** Folder of a project on a member's computer. */
interface Device {
  /**
   * The member who linked the folder. Only this user may report its size, link it again or serve
   * it over a socket.
   */
  uid: number;
  projectId: string;
  deviceId: string;
  deviceName: string;
  platform: ClientPlatform;
  /**
   * This time and the ones below are ISO strings in UTC from `toISOString`, so comparing them as
   * text also orders them by time.
   */
  boundAt: string;
  lastSeenAt: string;
  /** Size of the folder, as last reported by the computer. */
  index?: { fileCount: number; totalBytes: number; reportedAt: string };
}

const msBetweenPings = 30_000;

const devicesIn = (state: State) => state.table<Device>('project_devices');
/**
 * One record exists per pair of project and computer. A computer with folders of two projects has
 * two records, and putting the same pair again replaces the record.
 */
const keyOf = (projectId: string, deviceId: string) => `${projectId} ${deviceId}`;

const devicesOf = (state: State, { project }: OpenProject) =>
  devicesIn(state)
    .all()
    .filter(({ projectId }) => projectId === project.projectId);

export const deviceOf = (state: State, { project }: OpenProject, deviceId: string) =>
  devicesIn(state).get(keyOf(project.projectId, deviceId));

/**
 * The record goes first, so a hello that arrives later finds nothing to accept. The revocation
 * then covers connections that are already open, and it names the project because one connection
 * can serve several.
 */
function forget({ state, deviceConnections }: Store, { projectId, deviceId }: Device) {
  devicesIn(state).delete(keyOf(projectId, deviceId));
  deviceConnections.revoke(projectId, (connection) => connection.deviceId === deviceId);
}

/** Unlinks a project from its folders on one member's computers, or on all computers if `uid` is undefined. */
export function forgetDevices(store: Store, project: OpenProject, uid?: number) {
  // `devicesOf` filters into a new array, so deleting records inside the loop doesn't disturb it.
  for (const device of devicesOf(store.state, project)) {
    if (uid === undefined || device.uid === uid) forget(store, device);
  }
}

/**
 * Whether the computer is online is not stored. It is asked from the live connections each time a
 * binding is built.
 */
const bindingOf = ({ deviceConnections }: Store, device: Device) =>
  create(DeviceBindingSchema, {
    deviceId: device.deviceId,
    deviceName: device.deviceName,
    platform: device.platform,
    boundAt: timestampOf(device.boundAt),
    lastSeenAt: timestampOf(device.lastSeenAt),
    online: deviceConnections.isOnline(device.deviceId, device.projectId),
  });

/** Returns the computers that have a folder of the project, and the folder size that was reported last. */
export function devicesAndUsage(store: Store, open: OpenProject) {
  const { state } = store;
  const devices = devicesOf(state, open);
  // Computers that have not reported yet add nothing here, because `flatMap` drops the empty
  // array.
  const reports = devices.flatMap(({ index }) => index ?? []);
  // The newest report stands for the project, and reports are not added up. With 120 files
  // reported at 09:00 by one computer and 80 at 10:00 by another, the usage shows 80. Without
  // reports `newest` is undefined, so both counts become 0 and `updatedAt` stays unset.
  const newest = reports.toSorted((one, other) => (one.reportedAt < other.reportedAt ? 1 : -1))[0];
  const copy = projectSnapshot(state, open)?.state;
  return {
    boundDevices: devices.map((device) => bindingOf(store, device)),
    usage: create(ProjectUsageSchema, {
      fileCount: BigInt(newest?.fileCount ?? 0),
      totalBytes: BigInt(newest?.totalBytes ?? 0),
      snapshotFileCount: copy?.fileCount,
      snapshotBytes: copy?.totalBytes,
      updatedAt: newest && timestampOf(newest.reportedAt),
    }),
  };
}

/** Handles requests for the computers that have a folder of a project, and the connections to these computers. */
export const projectDevices: Controller = (context) => {
  const { state, deviceConnections } = context;
  const devices = devicesIn(state);
  const open = (call: ApiRequest) => askedProject(state, call);

  function register(call: ApiRequest) {
    const { projectId } = open(call).project;
    const binding = read(RegisterDeviceBindingRequestSchema, call);
    const { deviceId, deviceName, platform } = binding;
    const earlier = devices.get(keyOf(projectId, deviceId));
    // The first member to link a computer to the project keeps that record. Another member who
    // sends the same `deviceId` is refused until the record is removed.
    if (earlier && earlier.uid !== call.uid) throw notAllowed();
    const now = new Date().toISOString();
    // Registering again writes a whole new record: `boundAt` starts anew, and the size counts as
    // unreported until the next report.
    const device = devices.put(keyOf(projectId, deviceId), {
      uid: call.uid,
      projectId,
      deviceId,
      deviceName,
      platform,
      boundAt: now,
      lastSeenAt: now,
    });
    return reply(DeviceBindingSchema, bindingOf(context, device));
  }

  function remove(call: ApiRequest) {
    const project = open(call);
    const device = deviceOf(state, project, call.params.device!);
    // Members may unlink their own computers, and those who may edit the project may unlink
    // anyone's. An unknown computer is not an error, so repeating the request gives the same empty
    // answer.
    if (device && device.uid !== call.uid && !mayEdit(project)) throw notAllowed();
    if (device) forget(context, device);
    return { body: {} };
  }

  function reportIndex(call: ApiRequest) {
    const project = open(call);
    const device = deviceOf(state, project, call.params.device!);
    if (!device) throw new HttpError(404, 'PROJECT_DEVICE_NOT_FOUND', 'There is no such computer');
    if (device.uid !== call.uid) throw notAllowed();
    const { fileCount, totalBytes } = read(ReportLocalIndexRequestSchema, call);
    // The message carries 64-bit integers as bigint. They are stored as plain numbers and turned
    // back in `devicesAndUsage`.
    const index = { fileCount: Number(fileCount), totalBytes: Number(totalBytes) };
    const reportedAt = new Date().toISOString();
    devices.put(keyOf(device.projectId, device.deviceId), {
      ...device,
      index: { ...index, reportedAt },
    });
    // The answer is read from the table again, so it already takes in the report that was just
    // stored.
    return usage(call);
  }

  const usage = (call: ApiRequest) =>
    reply(ProjectUsageSchema, devicesAndUsage(context, open(call)).usage);

  /** Stores the current time as the last time when the computer was connected. */
  function see({ uid, deviceId }: DeviceConnection) {
    const lastSeenAt = new Date().toISOString();
    for (const device of devices.all()) {
      if (device.uid !== uid || device.deviceId !== deviceId) continue;
      devices.put(keyOf(device.projectId, deviceId), { ...device, lastSeenAt });
    }
  }

  // Pings start as soon as the socket opens, but `connection` stays undefined until a hello
  // arrives. Tool results that come before it are dropped.
  function connectDevice(socket: WebSocket, { uid }: ApiRequest) {
    let connection: DeviceConnection | undefined;
    const send = (frame: ServerFrame) =>
      sendSocketMessage(socket, DeviceServerFrameSchema, { frame });
    const pings = setInterval(() => send({ case: 'ping', value: {} }), msBetweenPings);

    function greet({ deviceId, supportedTools, boundProjectIds }: DeviceHello) {
      // A second hello on the same socket replaces the first. The old connection has to leave the
      // list, or it would stay there after the socket closes, since the close handler knows only
      // the latest one.
      if (connection) deviceConnections.delete(connection);
      // Two things must hold: the user can still open the project, and this same user linked this
      // computer to it. If a computer names p1 and p2 but p2 was unlinked meanwhile, p1 is
      // accepted and p2 is reported back as revoked.
      const mayServe = (projectId: string) =>
        findProject(state, uid, projectId) !== undefined &&
        devices.get(keyOf(projectId, deviceId))?.uid === uid;
      const acceptedProjectIds = boundProjectIds.filter(mayServe);
      const revokedProjectIds = boundProjectIds.filter((id) => !mayServe(id));
      connection = new DeviceConnection(
        uid,
        deviceId,
        supportedTools,
        new Set(acceptedProjectIds),
        send,
      );
      deviceConnections.add(connection);
      see(connection);
      const serverTime = timestampNow();
      send({ case: 'helloAck', value: { acceptedProjectIds, revokedProjectIds, serverTime } });
    }

    onSocketMessage(socket, DeviceClientFrameSchema, ({ frame }) => {
      if (frame.case === 'hello') greet(frame.value);
      else if (frame.case === 'toolResult') connection?.receive(frame.value);
    });
    socket.on('close', () => {
      // This must run even if no hello came, because the timer would otherwise go on sending to a
      // closed socket.
      clearInterval(pings);
      if (!connection) return;
      deviceConnections.delete(connection);
      see(connection);
    });
  }

  return {
    calls: [
      ['POST', '/projects/{id}/devices', 'user', register],
      ['DELETE', '/projects/{id}/devices/{device}', 'user', remove],
      ['POST', '/projects/{id}/devices/{device}:reportIndex', 'user', reportIndex],
      ['GET', '/projects/{id}/usage', 'user', usage],
    ],
    streams: [['/ws/devices', 'vorlane.v1.devices', 'user', connectDevice]],
  };
};
