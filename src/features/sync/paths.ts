/**
 * The path of the sync issues page inside the app.
 */
export const syncIssuesPath = '/sync/issues';
