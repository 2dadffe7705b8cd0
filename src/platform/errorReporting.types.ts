type Values = Record<string, unknown>;

interface About {
  tags?: Record<string, string>;
  extra?: Values;
  contexts?: Record<string, Values>;
}

/** The error-reporting service. Where the build names none, nothing is sent. */
export interface ErrorReporting {
  exception(error: unknown, about?: About): void;
  message(text: string, about: About & { level: 'info' | 'warning' | 'error' }): void;
  breadcrumb(crumb: { category: string; message: string; level: 'info' | 'warning' | 'error'; data?: Values }): void;
}
