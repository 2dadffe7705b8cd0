/** What the user reads when she is asked. */
export interface PermissionReason {
  title: string;
  message: string;
}
