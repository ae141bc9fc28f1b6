/*
 * Fetches business figures for administrators from the `/admin/metrics` paths and turns the
 * replies into plain records with snake_case names. Each GET goes through apiCall, which is given
 * the reply's schema and a `read` function that builds the result with the mappers defined before
 * it. Counts pass through toCount on the way, so callers get ordinary numbers instead of bigint
 * values. The import of store downloads works differently: it posts through apiClient and checks
 * the untyped reply itself.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { enumWord } from '#schema/readers/enumWords.ts';
import {
  ListBusinessAccountClosuresResponseSchema,
  ListBusinessReferralRegistrationsResponseSchema,
} from '#schema/vorlane/operations/v1/business_account_pb.ts';
import {
  BusinessDashboardSection,
  BusinessMetricCoverage,
  type BusinessMetricSeries,
  BusinessMetricUnit,
  GetBusinessMetricsDashboardResponseSchema,
} from '#schema/vorlane/operations/v1/business_dashboard_pb.ts';
import {
  type BusinessMetricsDailyPoint,
  type BusinessMetricsOverview,
  type BusinessRetentionCohort,
  GetBusinessMetricsOverviewResponseSchema,
  GetBusinessMetricsRetentionResponseSchema,
  ListBusinessMetricsTimeSeriesResponseSchema,
} from '#schema/vorlane/operations/v1/business_metrics_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';

/**
 * Protobuf's 64-bit integers arrive as bigint, which can't be mixed with numbers in arithmetic and
 * makes JSON.stringify throw. Every count is therefore converted here, under one shared label.
 */
const toCount = (value: bigint) => toSafeInteger(value, '计数');
/**
 * Turns a missing time into an empty string, so that the time fields of the two paged lists are
 * plain strings. mapOverview calls timestampToIso directly and keeps its result for a missing
 * time.
 */
const toTimeText = (time?: Timestamp) => timestampToIso(time) ?? '';

/**
 * `online` is a nested message that can be absent, so it is split off and read with `?.`. Without
 * it, the four live counts become 0, and only the absent `captured_at` tells this apart from a
 * real count of 0. The success rate is passed on unconverted because it isn't a count.
 */
function mapOverview({ online, ...overview }: BusinessMetricsOverview) {
  return {
    registered_users: toCount(overview.registeredUsers),
    new_users_today: toCount(overview.newUsersToday),
    new_users_last_7_days: toCount(overview.newUsersLast7Days),
    active_users_today: toCount(overview.activeUsersToday),
    active_users_last_30_days: toCount(overview.activeUsersLast30Days),
    online: {
      realtime_sessions: toCount(online?.realtimeSessions ?? 0n),
      realtime_users: toCount(online?.realtimeUsers ?? 0n),
      stream_connections: toCount(online?.streamConnections ?? 0n),
      stream_users: toCount(online?.streamUsers ?? 0n),
      captured_at: timestampToIso(online?.capturedAt),
    },
    recording_seconds_today: toCount(overview.recordingSecondsToday),
    summary_runs_today: toCount(overview.summaryRunsToday),
    summary_success_rate_last_7_days: overview.summarySuccessRateLast7Days,
    moments_missing_duration_today: toCount(overview.momentsMissingDurationToday),
    generated_at: timestampToIso(overview.generatedAt),
  };
}

const mapDay = (point: BusinessMetricsDailyPoint) => ({
  day: point.day,
  new_users: toCount(point.newUsers),
  active_users: toCount(point.activeUsers),
  moments_created: toCount(point.momentsCreated),
  recording_seconds: toCount(point.recordingSeconds),
  summary_runs: toCount(point.summaryRuns),
  summary_failures: toCount(point.summaryFailures),
  peak_realtime_sessions: toCount(point.peakRealtimeSessions),
  peak_stream_connections: toCount(point.peakStreamConnections),
});

/**
 * The `retained_day_*` values are whole numbers of users, not shares. For a share, divide by
 * `cohort_users`, for example 20 / 80 = 0.25, and handle a cohort of 0 users first.
 */
const mapCohort = (cohort: BusinessRetentionCohort) => ({
  cohort_week: cohort.cohortWeek,
  cohort_users: toCount(cohort.cohortUsers),
  retained_day_1: toCount(cohort.retainedDay1),
  retained_day_7: toCount(cohort.retainedDay7),
  retained_day_30: toCount(cohort.retainedDay30),
  activated_users: toCount(cohort.activatedUsers),
  window_complete: cohort.windowComplete,
});

/**
 * `total` and the `value` of a point are passed on as they are, while numerators and denominators
 * go through toCount. If enumWord finds no word, the unit becomes 'count' and the coverage
 * 'partial'. Dimensions and points are rebuilt field by field, which leaves out everything else
 * that the messages carry.
 */
const mapSeries = (series: BusinessMetricSeries) => ({
  metric: series.metric,
  unit: enumWord(BusinessMetricUnit, series.unit) ?? 'count',
  total: series.total,
  numerator: toCount(series.numerator),
  denominator: toCount(series.denominator),
  dimensions: series.dimensions.map(({ key, value }) => ({ key, value })),
  points: series.points.map(({ day, value, numerator, denominator }) => ({
    day,
    value,
    numerator: toCount(numerator),
    denominator: toCount(denominator),
  })),
  available_from: series.availableFrom,
  coverage: enumWord(BusinessMetricCoverage, series.coverage) ?? 'partial',
});

/**
 * Both days are put into the query exactly as given, so the caller is responsible for their format
 * and order.
 */
interface Days {
  start_day: string;
  end_day: string;
}

export const adminGetBusinessMetricsOverview = (timeZone?: string) =>
  apiCall('GET', '/admin/metrics/overview', {
    query: { time_zone: timeZone },
    reply: GetBusinessMetricsOverviewResponseSchema,
    // The overview itself is required, unlike `online` inside it, which is replaced with zeros if
    // it is absent.
    read: ({ overview }) => mapOverview(requirePart(overview, 'overview')),
  });

export const adminListBusinessMetricsDaily = ({
  start_day,
  end_day,
  time_zone,
}: Days & { time_zone?: string }) =>
  apiCall('GET', '/admin/metrics/daily', {
    query: { start_day, end_day, time_zone },
    reply: ListBusinessMetricsTimeSeriesResponseSchema,
    // The result has the points of the reply in their order. Days without a point are not filled
    // in.
    read: ({ points }) => points.map(mapDay),
  });

export const adminGetBusinessMetricsRetention = ({
  start_day,
  end_day,
  time_zone,
}: Days & { time_zone?: string }) =>
  apiCall('GET', '/admin/metrics/retention', {
    query: { start_day, end_day, time_zone },
    reply: GetBusinessMetricsRetentionResponseSchema,
    read: ({ cohorts }) => cohorts.map(mapCohort),
  });

export const adminGetBusinessMetricsDashboard = (
  filter: Days & { device_platforms?: string[]; experience_platforms?: string[] },
) =>
  apiCall('GET', '/admin/metrics/dashboard', {
    query: { ...filter },
    reply: GetBusinessMetricsDashboardResponseSchema,
    // Sections keep the order of the reply. One for which enumWord finds no word is listed as
    // 'user_acquisition'.
    read: ({ sections }) =>
      sections.map(({ section, metrics }) => ({
        section: enumWord(BusinessDashboardSection, section) ?? 'user_acquisition',
        metrics: metrics.map(mapSeries),
      })),
  });

interface ListFilter extends Days {
  offset?: number;
  limit?: number;
}

/**
 * The defaults replace only undefined, so an explicit offset of 0 or limit of 0 is kept. With just
 * the two days given, the query asks for offset 0 and limit 50; for the next page, the caller
 * passes offset 50.
 */
const listQuery = ({ offset = 0, limit = 50, ...days }: ListFilter) => ({ ...days, offset, limit });

export const adminListBusinessAccountClosures = (filter: ListFilter) =>
  apiCall('GET', '/admin/metrics/account-closures', {
    query: listQuery(filter),
    reply: ListBusinessAccountClosuresResponseSchema,
    // `total` comes from the reply and isn't the length of `items`, which is only the requested
    // page.
    read: ({ items, total }) => ({
      items: items.map((closure) => ({
        metric_account_id: closure.metricAccountId,
        registered_at: toTimeText(closure.registeredAt),
        closed_at: toTimeText(closure.closedAt),
        elapsed_seconds: toCount(closure.elapsedSeconds),
      })),
      total: toCount(total),
    }),
  });

export const adminListBusinessReferralRegistrations = (filter: ListFilter) =>
  apiCall('GET', '/admin/metrics/referrals', {
    query: listQuery(filter),
    reply: ListBusinessReferralRegistrationsResponseSchema,
    read: ({ items, total }) => ({
      items: items.map((registration) => ({
        inviter_metric_account_id: registration.inviterMetricAccountId,
        invitee_metric_account_id: registration.inviteeMetricAccountId,
        registered_at: toTimeText(registration.registeredAt),
        bound_at: toTimeText(registration.boundAt),
        source: registration.source,
      })),
      total: toCount(total),
    }),
  });

/** Imports the download figures of app stores. Returns how many entries the service has added. */
export async function adminImportBusinessStoreDownloads(items: unknown[]): Promise<number> {
  const { data } = await apiClient.post<{ imported?: string | number } | undefined>(
    '/admin/metrics/store-downloads:import',
    { items },
  );
  // The count may come as a string, as 64-bit integers do in protobuf's JSON form, so '12' becomes
  // 12. A reply without a body or without the field counts as 0.
  const imported = Number(data?.imported ?? 0);
  // Number gives NaN for text such as 'abc', and isSafeInteger rejects that as well as 1.5. It
  // accepts -1, which is why the sign is checked separately.
  if (!Number.isSafeInteger(imported) || imported < 0) throw invalidReply('imported');
  return imported;
}
