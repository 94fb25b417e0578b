/** Jobs, and those who look for one, have a page of their own: it tells how to reach them. */
const JOBS = [3, 4]

export const postPage = (type: number) => JOBS.includes(type) ? 'pages/community/job-detail' : 'pages/community/post-detail'
