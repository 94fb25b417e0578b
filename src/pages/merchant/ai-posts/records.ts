export interface PostQuota { used: number; limit: number; remaining: number; canPost: boolean }

/** A post that nobody has sent yet. */
export interface PostDraft { title: string; content: string; tags: string[] }
