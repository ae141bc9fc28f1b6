import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import type {
  DeviceServerFrameSchema,
  DeviceToolCallSchema,
  DeviceToolResult,
} from '#schema/vorlane/project/v1/device_channel_pb.ts';
import { DeviceTool } from '#schema/vorlane/project/v1/device_tool_pb.ts';
import { HttpError } from '../core/httpError.ts';

export type ServerFrame = MessageInitShape<typeof DeviceServerFrameSchema>['frame'];
/** A task for a user's computer in the folder of a project, such as reading a file. */
export type FolderWork = Exclude<
  MessageInitShape<typeof DeviceToolCallSchema>['arguments'],
  { case?: undefined } | undefined
>;
type Outcome = Exclude<DeviceToolResult['outcome'], { case: undefined }>;

/** Time limit for a task. A script gets its own time limit in addition. */
const usualPatienceMs = 30_000;
const patienceFor = ({ case: kind, value }: FolderWork) =>
  usualPatienceMs + (kind === 'runScript' ? (value.timeoutSec ?? 0) * 1000 : 0);

const tools: Record<FolderWork['case'], DeviceTool> = {
  listFiles: DeviceTool.LOCAL_LIST_FILES,
  search: DeviceTool.LOCAL_SEARCH,
  readFile: DeviceTool.LOCAL_READ_FILE,
  writeFile: DeviceTool.LOCAL_WRITE_FILE,
  applyEdit: DeviceTool.LOCAL_APPLY_EDIT,
  runScript: DeviceTool.LOCAL_RUN_SCRIPT,
};

/** Connection to a user's computer. */
export class DeviceConnection {
  readonly #calls = new Map<string, (outcome: Outcome | undefined) => void>();

  constructor(
    readonly uid: number,
    readonly deviceId: string,
    readonly tools: readonly DeviceTool[],
    /** Projects whose folders on this computer the service may use. */
    readonly projectIds: Set<string>,
    readonly send: (frame: ServerFrame) => void,
  ) {}

  async call(projectId: string, work: FolderWork): Promise<Outcome> {
    const callId = randomUUID();
    const patienceMs = patienceFor(work);
    const deadline = timestampFromMs(Date.now() + patienceMs);
    const answer = new Promise<Outcome | undefined>((resolve) => this.#calls.set(callId, resolve));
    this.send({ case: 'toolCall', value: { callId, projectId, deadline, arguments: work } });
    const giveUp = setTimeout(() => {
      this.send({ case: 'cancel', value: { callId } });
      this.#calls.get(callId)?.(undefined);
    }, patienceMs);
    const outcome = await answer;
    clearTimeout(giveUp);
    this.#calls.delete(callId);
    if (outcome) return outcome;
    throw new HttpError(503, 'PROJECT_DEVICE_UNAVAILABLE', 'The computer did not answer');
  }

  receive({ callId, outcome }: DeviceToolResult) {
    this.#calls.get(callId)?.(outcome.case ? outcome : undefined);
  }

  end() {
    for (const endCall of this.#calls.values()) endCall(undefined);
  }
}

/** All connections to users' computers. */
export class DeviceConnections {
  readonly #connections = new Set<DeviceConnection>();

  add(connection: DeviceConnection) {
    this.#connections.add(connection);
  }

  delete(connection: DeviceConnection) {
    this.#connections.delete(connection);
    connection.end();
  }

  isOnline = (deviceId: string, projectId: string) =>
    [...this.#connections].some(
      (connection) => connection.deviceId === deviceId && connection.projectIds.has(projectId),
    );

  /**
   * Returns the user's own computer if it has a folder of the project and supports the task. Computers of other members
   * are never used.
   */
  find = (uid: number, projectId: string, work: FolderWork['case']) =>
    [...this.#connections].findLast(
      (connection) =>
        connection.uid === uid &&
        connection.projectIds.has(projectId) &&
        connection.tools.includes(tools[work]),
    );

  /** Ends the service's access to the project's folder on the computers that `isMeant` selects. */
  revoke(projectId: string, isMeant: (connection: DeviceConnection) => boolean) {
    for (const connection of this.#connections) {
      if (!isMeant(connection) || !connection.projectIds.delete(projectId)) continue;
      const acceptedProjectIds = [...connection.projectIds];
      connection.send({
        case: 'helloAck',
        value: { acceptedProjectIds, revokedProjectIds: [projectId] },
      });
    }
  }
}
